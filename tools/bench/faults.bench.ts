// Cut connections, reloads and a killed server while people post, comment, chat and play in the real app.
import { expect, type Page } from '@playwright/test';
import type { Table } from '../../server/arcade/table';
import type { Server } from '../../tests/server';
import { Trouble } from './faults/cuts';
import { boardOf, deadEnds, FEE, keepPlaying, keepPosting, keepWriting, type Written } from './faults/deeds';
import { type DeviceOf, onDevices } from './onDevices';
import type { BenchRow } from './run';

/**
 * The whole run has this one number of cuts, shared by all four kinds of work below, since they
 * use the same `Trouble`.
 */
const CUTS = Number(process.env.CUTS ?? 200);
const COINS = 5000;
const PLAYERS = ['noura', 'sami'];

const read = async (page: Page, path: string) => (await page.request.get(`/api/mobile/${path}`)).json();

/**
 * Counts the found entries that contain each written text. With a acknowledged, b not, and b, b
 * found, a is lost and b is doubled, so the row says 2 written, 1 acknowledged, 1 lost, 1 doubled.
 * An unacknowledged text that is missing counts as neither.
 */
function tally(what: string, written: Written, found: string[]): BenchRow {
  const times = (text: string) => found.filter((each) => each.includes(text)).length;
  const acknowledged = [...written.keys()].filter((text) => written.get(text));
  const lost = acknowledged.filter((text) => times(text) === 0).length;
  const doubled = [...written.keys()].filter((text) => times(text) > 1).length;
  return {
    what: `${what}: ${written.size} written, ${acknowledged.length} acknowledged`,
    figure: `${lost} lost, ${doubled} doubled`,
    aim: '0 lost, 0 doubled',
  };
}

/** All that a long list holds, read in a window that is high enough for it. */
async function wholeList(page: Page, address: string, last: string) {
  await page.setViewportSize({ width: 390, height: 16_000 });
  await page.goto(address);
  // Both callers pass the words their list began with: the first post and the first chat line.
  // Until these show, older entries may not have loaded yet and would look lost.
  await page.getByText(last).first().waitFor({ timeout: 60_000 });
  return page.getByRole('article').allInnerTexts();
}

/**
 * Order matters: the people come before their coins and chat, and the post before its comments,
 * whose address needs `postId`. The work runs side by side, and the figures are read after it has
 * ended.
 */
async function measure(server: Server, deviceOf: DeviceOf): Promise<BenchRow[]> {
  await server.people(...[...PLAYERS, 'reem'].map((username) => ({ username })));
  for (const username of PLAYERS) await server.door('coins', { username, balance: COINS });
  const lines = [{ by: 'noura', body: 'In the beginning' }];
  const chat = `/chat/${await server.conversation({ members: PLAYERS, lines })}`;
  const poster = await deviceOf('reem');
  const commenter = await deviceOf('sami');
  const chatter = await deviceOf('noura');
  const players = { noura: await deviceOf('noura'), sami: await deviceOf('sami') };
  // Five pages that all move would leave the processor no time for the work.
  for (const page of [poster, commenter, chatter, ...Object.values(players)])
    await page.emulateMedia({ reducedMotion: 'reduce' });
  const data = { kind: 'post', audience: 'friends', body: 'In the beginning', idempotencyKey: 'first' };
  const { postId } = await (await poster.request.post('/api/mobile/posts', { data })).json();

  const trouble = new Trouble(server, CUTS);
  const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
  const [posts, comments, messages, matches] = await Promise.all([
    keepPosting(poster, trouble),
    keepWriting(field(commenter, 'Reply'), `/post/${postId}`, '**/posts/*/comments', trouble),
    keepWriting(field(chatter, 'Message'), chat, '**/messages/*/messages', trouble),
    keepPlaying(players, server, trouble),
  ]);
  await trouble.open(poster, poster.getByRole('article').first(), '/');
  // Opening the feed comes first, for the text is also hidden on a page that shows nothing yet.
  // After this wait, the device shows no post left to send that the tally would miss.
  await expect(poster.getByText('Waiting to post')).toBeHidden({ timeout: 60_000 });

  const tables = await Promise.all(matches.map(({ id }) => server.door<Table>(`table/${id}`)));
  // Each entry is true if the acknowledged mark stands on its square at the end; the row about
  // moves counts the false ones. `match` is the index that pairs a match with its table.
  const marks = matches.flatMap(({ marks }, match) =>
    [...marks].map(([square, mark]) => boardOf(tables[match]).board[square] === mark),
  );
  const winsOf = (seat: number) => tables.filter((table) => boardOf(table).winnerSeat === seat).length;
  // Each decided table moves one fee from loser to winner. Two wins for seat 0 and five for seat 1
  // make 5000 − 3 × FEE and 5000 + 3 × FEE. Seat 0 must be noura, as the wallets come in that
  // order.
  const due = [0, 1].map((seat) => COINS + FEE * (winsOf(seat) - winsOf(1 - seat)));
  const wallets = await Promise.all(Object.values(players).map((page) => read(page, 'arcade/coins')));
  const { connection, reload, server: kills } = trouble.made;
  for (const deadEnd of deadEnds) console.error(deadEnd);
  return [
    {
      what: `${connection} cut connections, ${reload} reloads, ${kills} killed servers`,
      figure: `${deadEnds.length} dead ends`,
      aim: '0 dead ends',
    },
    tally('posts', posts, await wholeList(players.sami, '/', 'In the beginning')),
    tally(
      'comments',
      comments,
      (await read(poster, `posts/${postId}`)).comments.map(({ body }: { body: string }) => body),
    ),
    tally('messages', messages, await wholeList(commenter, chat, 'In the beginning')),
    {
      what: `moves: ${marks.length} acknowledged in ${matches.length} matches`,
      figure: `${marks.filter((isThere) => !isThere).length} lost`,
      aim: '0 lost',
    },
    {
      what: 'coins of the two players',
      figure: wallets.map(({ wallet }) => wallet.balance).join(' and '),
      aim: due.join(' and '),
    },
  ];
}

export default () => onDevices(measure);
