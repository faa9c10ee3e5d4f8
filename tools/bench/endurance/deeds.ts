// What people do while the trouble lasts. Each tries again for as long as the app offers it, as a person would.
import { expect, type Page } from '@playwright/test';
import type { Table } from '../../../server/arcade/table';
import { button, goTo } from '../../../tests/app';
import type { Server } from '../../../tests/server';
import { caption, demoPhoto, pickFiles } from '../../../tests/sharing/composer';
import { type Place, pick, type Trouble } from './cuts';

/** Every text that was written, and whether its writer was told that it is safe. */
export type Written = Map<string, boolean>;

/** What became of a post by another device, after it had come through without an answer. */
export interface Elsewhere {
  id: string;
  deed: 'deleted' | 'narrowed' | 'corrected';
}

const CORRECTED = 'Corrected.';

/** Changes a post that its writer's own device has not heard of. */
async function changeElsewhere({ request }: Page, text: string): Promise<Elsewhere | undefined> {
  const { posts } = await (await request.get('/api/mobile/feed')).json();
  const id = posts.find(({ body }: { body: string }) => body === text)?.id;
  if (!id) return undefined;
  const deed = pick(['deleted', 'narrowed', 'corrected'] as const);
  const path = `/api/mobile/posts/${id}`;
  const data = deed === 'narrowed' ? { audience: 'inner_circle' } : { body: `${text} ${CORRECTED}` };
  const answer = await (deed === 'deleted' ? request.delete(path) : request.patch(path, { data }));
  return answer.ok() ? { id, deed } : undefined;
}

/** How many of them the writer's own device has brought back, doubled or overwritten since. */
export async function countOverturned({ request }: Page, changed: Map<string, Elsewhere>, shown: string[]) {
  const areRight = await Promise.all(
    [...changed].map(async ([text, { id, deed }]) => {
      const times = shown.filter((each) => each.includes(text)).length;
      if (deed === 'deleted') return times === 0;
      const { post } = await (await request.get(`/api/mobile/posts/${id}`)).json();
      const isAsLeft = deed === 'narrowed' ? post.audience === 'inner_circle' : post.body.endsWith(CORRECTED);
      return times === 1 && isAsLeft;
    }),
  );
  return areRight.filter((isRight) => !isRight).length;
}

export async function keepPosting(page: Page, trouble: Trouble, author: string) {
  const written: Written = new Map();
  const elsewhere = new Map<string, Elsewhere>();
  const home = { address: '/', ready: button(page, 'Create a post') };
  await trouble.open(home);

  async function post(text: string): Promise<boolean> {
    // The outbox uploads a photo anew, which makes it no other post.
    const hasPhoto = written.size % 2 === 0;
    await button(page, 'Create a post').click();
    await button(page, hasPhoto ? 'Check in' : 'Zemba').click();
    // Seven pages at once keep a composer waiting.
    await caption(page).waitFor({ timeout: 15_000 });
    if (hasPhoto) {
      await button(page, 'Home').click();
      await pickFiles(page, demoPhoto('balcony'));
      await expect(button(page, 'Photo options, 1 photos')).toBeVisible({ timeout: 15_000 });
    }
    await caption(page).fill(text);
    // The posts that wait for a connection go out by the same path.
    const sending = await trouble.press(button(page, 'Share moment'), '**/api/mobile/posts', home, text);
    if (sending.acknowledged) return true;
    await trouble.serverIsUp;
    const changed = await changeElsewhere(page, text).catch(() => undefined);
    if (changed) elsewhere.set(text, changed);
    if (sending.reloaded) return false;
    await button(page, 'Post when online').click();
    await expect(page.getByRole('alertdialog')).toBeHidden({ timeout: 15_000 });
    return true;
  }

  while (!trouble.isOver) {
    const text = `${author}: post ${written.size}.`;
    written.set(text, false);
    await orAnew(trouble, home, async () => {
      const isSafe = await post(text);
      // Its readers see no more of it than its writer has left to them.
      written.set(text, isSafe && !elsewhere.has(text));
      await expect(caption(page)).toBeHidden({ timeout: 15_000 });
    });
  }
  return { page, written, elsewhere };
}

/** Whatever is written into the field of an open place, which keeps, or gets back, what could not be sent. */
export async function keepWriting(place: Place, path: string, trouble: Trouble, most = Infinity) {
  const field = place.ready;
  const page = field.page();
  const written: Written = new Map();
  while (!trouble.isOver && written.size < most) {
    const text = `Line ${written.size}.`;
    written.set(text, false);
    await orAnew(trouble, place, async () => {
      await field.fill(text);
      const isBack = async () => (await field.inputValue()) === text;
      const isShown = () => page.getByText(text).first().isVisible();
      for (;;) {
        const outcome = await trouble
          .press(button(page, /^Send( reply)?$/), path, place)
          .catch(async (failure) => {
            if (await isBack()) throw failure;
          });
        // What has arrived all the same leaves the field, perhaps just before the tap.
        if (!outcome) return;
        const { acknowledged, reloaded } = outcome;
        written.set(text, acknowledged);
        if (acknowledged && !reloaded) return expect(field).toHaveValue('', { timeout: 15_000 });
        await expect
          .poll(async () => reloaded || (await isBack()) || isShown(), { timeout: 15_000 })
          .toBeTruthy();
        // After a reload it comes back once the page is there.
        if (reloaded) await page.waitForTimeout(2000);
        if (!(await isBack())) return;
      }
    });
  }
  return written;
}

const MOVES = ['ArrowLeft', 'ArrowDown', 'ArrowRight', 'ArrowUp'];

/** 2048, where each game ends above the best score so far. Answers the best of all. */
export async function keepScoring(page: Page, trouble: Trouble): Promise<number> {
  const place = { address: '/arcade/solo/game2048', ready: button(page, 'New game') };
  const shown = page.getByTestId('solo-score');
  const score = async () => Number((await shown.innerText()).replace(/\D/g, ''));
  let best = 0;
  await trouble.open(place);
  while (!trouble.isOver) {
    await orAnew(trouble, place, async () => {
      // A full board ends below it.
      for (let move = 0; move < 400 && (await score()) <= best; move += 1)
        await page.keyboard.press(MOVES[move % MOVES.length]);
      await page.waitForTimeout(200);
      best = Math.max(best, await score());
      await place.ready.click();
      const sure = button(page.getByRole('alertdialog'), 'New game');
      await trouble.press(sure, '**/arcade/leaderboard', place);
      await expect(shown).toHaveText('0', { timeout: 15_000 });
    });
  }
  return best;
}

export const FEE = 100;

export interface Played {
  id: string;
  /** The acknowledged marks, by square. */
  marks: Map<number, number>;
}

export const boardOf = ({ match }: Table) =>
  match as unknown as { board: number[]; turnSeat: number; winnerSeat?: number };

/** Tic-tac-toe for coins, match after match, the last one to its end. */
export async function keepPlaying(pages: Record<string, Page>, server: Server, trouble: Trouble) {
  const played: Played[] = [];
  const players = Object.keys(pages);
  const ask = async (path: string, body?: object): Promise<Table> => {
    await trouble.serverIsUp;
    return server.door<Table>(path, body).catch((failure) => {
      if (failure instanceof TypeError) return ask(path, body);
      throw failure;
    });
  };
  const ready = (page: Page) =>
    button(page, /^Square \d/)
      .or(page.getByText('2 of 2 seated'))
      .filter({ visible: true })
      .first();
  await Promise.all(
    Object.values(pages).map((page) =>
      trouble.open({ address: '/arcade', ready: button(page, 'New table') }),
    ),
  );

  while (!trouble.isOver) {
    const wanted = { game: 'tictactoe', players, lobby: true, entryFee: FEE, turnTimeSec: 60 };
    const { id } = await ask('table', wanted);
    const address = `/arcade/table/${id}`;
    const marks = new Map<number, number>();
    played.push({ id, marks });
    for (const page of Object.values(pages)) await goTo(page, address);

    for (;;) {
      const table = await ask(`table/${id}`);
      if (table.status === 'finished') break;
      const { board = [], turnSeat = 0 } = table.status === 'playing' ? boardOf(table) : {};
      const page = pages[players[turnSeat]];
      const square = pick([...board.keys()].filter((cell) => board[cell] === 0));
      const control = button(page, square === undefined ? 'Start' : `Square ${square + 1}`);
      const place = { address, ready: ready(page) };
      await orAnew(trouble, place, async () => {
        const { acknowledged } = await trouble.press(control, `**/rooms/${id}/*`, place);
        if (acknowledged && square !== undefined) marks.set(square, turnSeat + 1);
      });
    }
  }
  return played;
}

/** What left a person with no way on but to start the app again. */
export let deadEnds = 0;

export async function orAnew(trouble: Trouble, place: Place, deed: () => Promise<void>) {
  try {
    await deed();
  } catch (failure) {
    const shown = await place.ready.page().locator('body').innerText();
    console.error(`${place.address}: ${String(failure).slice(0, 400)}\n${shown.slice(-400)}`);
    deadEnds += 1;
    await trouble.open(place);
  }
}
