// Cut connections, reloads and a killed server while people post, write and play in the real app.
import { readFileSync } from 'node:fs';
import { expect, type Page } from '@playwright/test';
import { BOOFS } from '@/poofs/boof';
import type { FeedPage } from '@/timeline/post';
import type { Table } from '../../../server/arcade/table';
import type { Server } from '../../../tests/server';
import { demoPhoto } from '../../../tests/sharing/composer';
import type { BenchRow } from '../run';
import { countWrong, keepChanging } from './changes';
import { Trouble } from './cuts';
import {
  boardOf,
  countOverturned,
  deadEnds,
  FEE,
  keepPlaying,
  keepPosting,
  keepScoring,
  keepWriting,
  type Written,
} from './deeds';
import { type DeviceOf, onDevices } from './onDevices';

/**
 * Cuts for the whole run, shared out over three shifts as a half, a quarter rounded up and a
 * quarter rounded down: 200 gives 100, 50 and 50, and 10 gives 5, 3 and 2.
 */
const CUTS = Number(process.env.CUTS ?? 200);
const COINS = 5000;
/** The support takes no more of one person. */
const QUESTIONS_AN_HOUR = 60;
/**
 * Keep noura first. The coins due are worked out by seat, 0 then 1, while the wallets are read in
 * the order of the players, and the last row sets the two side by side.
 */
const PLAYERS = ['noura', 'sami'];

const read = async (page: Page, path: string) => (await page.request.get(`/api/mobile/${path}`)).json();

/**
 * Compares by substring, so no written text may be part of another: 'Post 1' would also be found
 * in 'Post 10'. Take a and c acknowledged, b not, and a, a, b found: 2 acknowledged, 1 lost (c), 1
 * doubled (a). A text without acknowledgement may be missing and is not lost, yet it must not
 * appear twice.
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
  await page.getByText(last).first().waitFor({ timeout: 60_000 });
  return page.getByRole('article').allInnerTexts();
}

const bodies = (rows: { body: string }[]) => rows.map(({ body }) => body);

/** The words of every post that somebody can see. */
async function wholeFeed(page: Page, cursor = ''): Promise<string[]> {
  const after = cursor && `&cursor=${encodeURIComponent(cursor)}`;
  const { posts, nextCursor }: FeedPage = await read(page, `feed?tab=friends&limit=30&q=&type=${after}`);
  // Calls itself with the next cursor until an answer brings none. With full pages, 65 posts take
  // three calls, of 30, 30 and 5.
  return [...bodies(posts), ...(nextCursor ? await wholeFeed(page, nextCursor) : [])];
}

/** A Poof with a reply, and what leads its author to the thread. */
async function poofWithReply(server: Server, author: Page, viewerId: string) {
  const file = { name: 'sea.webp', mimeType: 'image/webp', buffer: readFileSync(demoPhoto('sea')) };
  const answer = await author.request.post(BOOFS, { multipart: { audience: 'friends', file } });
  const { boofId } = await answer.json();
  const reply = { threadViewerId: viewerId, text: 'In the beginning' };
  // The reply goes out as reem, so `viewerId` must be reem's id; another id would make the path
  // returned below name a different thread.
  await server.callAs('reem', `boofs/${boofId}/replies`, reply);
  return `boofs/${boofId}/replies?viewerId=${viewerId}`;
}

/**
 * Sets up people, coins, a chat, a post, a Poof thread and a support thread, runs the three
 * shifts, lets the devices send what still waits, and only then reads what the server holds.
 * Figures taken before that would count unsent work as missing.
 */
async function measure(server: Server, deviceOf: DeviceOf): Promise<BenchRow[]> {
  const ids = await server.people(...[...PLAYERS, 'reem', 'huda'].map((username) => ({ username })));
  for (const username of PLAYERS) await server.door('coins', { username, balance: COINS });
  const lines = [{ by: 'noura', body: 'In the beginning' }];
  const chat = `/chat/${await server.conversation({ members: PLAYERS, lines })}`;
  const poster = await deviceOf('reem');
  const commenter = await deviceOf('sami');
  const chatter = await deviceOf('noura');
  // noura and sami play on devices of their own, because the same shift has them chatting and
  // commenting on others, and a page shows one screen at a time.
  const players = { noura: await deviceOf('noura'), sami: await deviceOf('sami') };
  const [replier, asker, scorer] = [await deviceOf('huda'), await deviceOf('huda'), await deviceOf('huda')];
  for (const page of [poster, commenter, chatter, replier, asker, scorer, ...Object.values(players)])
    await page.emulateMedia({ reducedMotion: 'reduce' });
  const data = { kind: 'post', audience: 'friends', body: 'In the beginning', idempotencyKey: 'first' };
  const { postId } = await (await poster.request.post('/api/mobile/posts', { data })).json();

  const thread = await poofWithReply(server, replier, ids.reem);
  const opened = await asker.request.post('/api/mobile/support', { data: { action: 'open' } });
  const support = `support/${(await opened.json()).threadId}`;

  const trouble = new Trouble(server);
  const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
  const commenting = { address: `/post/${postId}`, ready: field(commenter, 'Reply') };
  const chatting = { address: chat, ready: field(chatter, 'Message') };
  const replying = {
    address: '/inbox',
    way: replier.getByText(/replied to your Poof/),
    ready: replier.getByPlaceholder('Reply before 24h ends…'),
  };
  const asking = { address: `/${support}`, ready: field(asker, 'Reply to Support') };
  // In shifts, for all pages at once would leave the processor no time for the work.
  trouble.left = Math.ceil(CUTS / 2);
  const posts = await Promise.all([
    keepPosting(poster, trouble, 'Reem'),
    keepPosting(replier, trouble, 'Huda'),
  ]);
  await Promise.all([commenting, chatting].map((place) => trouble.open(place)));
  trouble.left = Math.ceil(CUTS / 4);
  const [comments, messages, matches] = await Promise.all([
    keepWriting(commenting, '**/posts/*/comments', trouble),
    keepWriting(chatting, '**/messages/*/messages', trouble),
    keepPlaying(players, server, trouble),
  ]);
  await Promise.all([replying, asking].map((place) => trouble.open(place)));
  trouble.left = Math.floor(CUTS / 4);
  const [replies, questions, changed, best] = await Promise.all([
    keepWriting(replying, '**/boofs/*/replies', trouble),
    keepWriting(asking, `**/${support}`, trouble, QUESTIONS_AN_HOUR),
    keepChanging(poster, trouble),
    keepScoring(scorer, trouble),
  ]);
  await trouble.open({ address: '/', ready: poster.getByRole('article').first() });
  // What a cut has left of the games goes out at the next start.
  await trouble.open({ address: '/', ready: scorer.getByRole('article').first() });
  // This check also passes when the text has never been there, so the page has to show an article
  // first. A post still waiting on the device is not in the feed yet, and counting now would miss
  // it.
  await expect(poster.getByText('Waiting to post')).toBeHidden({ timeout: 60_000 });
  await trouble.open({ address: '/', ready: replier.getByRole('article').first() });
  await expect(replier.getByText('Waiting to post')).toBeHidden({ timeout: 60_000 });

  const tables = await Promise.all(matches.map(({ id }) => server.door<Table>(`table/${id}`)));
  // One boolean per acknowledged move: true if the table still has that mark on that square.
  // `tables` keeps the order of `matches`, so the index joins the two.
  const marks = matches.flatMap(({ marks }, match) =>
    [...marks].map(([square, mark]) => boardOf(tables[match]).board[square] === mark),
  );
  const winsOf = (seat: number) => tables.filter((table) => boardOf(table).winnerSeat === seat).length;
  // A winner gains one fee and a loser pays one; a table without a winner changes nothing. With
  // three wins for seat 0 and one for seat 1, they are due 5000 + 2 × FEE and 5000 − 2 × FEE,
  // together still 10000.
  const due = [0, 1].map((seat) => COINS + FEE * (winsOf(seat) - winsOf(1 - seat)));
  const wallets = await Promise.all(Object.values(players).map((page) => read(page, 'arcade/coins')));
  let [changedElsewhere, overturned] = [0, 0];
  // One poster after the other: `+=` takes the old sum before it awaits, so runs side by side
  // would overwrite each other's count.
  for (const { page, elsewhere } of posts) {
    changedElsewhere += elsewhere.size;
    overturned += await countOverturned(page, elsewhere, await wholeFeed(page));
  }
  const { connection, reload, server: kills } = trouble.made;
  // The rows are worked out in order, each `await` after the one before. `deadEnds` is a live
  // import, so its value is the one at this point and not when the bench began. Joining the
  // posters' maps keeps one entry per text, which is right only while the two never write the same
  // words. sami reads the feed, being neither of the authors.
  return [
    {
      what: `${connection} cut connections, ${reload} reloads, ${kills} killed servers`,
      figure: `${deadEnds} dead ends`,
      aim: '0 dead ends',
    },
    tally('posts', new Map(posts.flatMap(({ written }) => [...written])), await wholeFeed(players.sami)),
    {
      what: `posts: ${changedElsewhere} deleted, narrowed or corrected elsewhere before the next try`,
      figure: `${overturned} overturned`,
      aim: '0 overturned',
    },
    tally('comments', comments, bodies((await read(poster, `posts/${postId}`)).comments)),
    tally('messages', messages, await wholeList(commenter, chat, 'In the beginning')),
    tally(
      'Poof replies',
      replies,
      (await read(replier, thread)).replies.map(({ text }: { text: string }) => text),
    ),
    tally('support messages', questions, bodies((await read(asker, support)).messages)),
    {
      what: `posts: ${changed.length} reacted to and corrected, every second one deleted`,
      figure: `${await countWrong(poster, changed)} wrong`,
      aim: '0 wrong',
    },
    {
      what: 'best score of 2048',
      figure: String((await read(scorer, 'arcade/leaderboard?game=game2048')).myBest),
      aim: String(best),
    },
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
