// The host of the solo games, and 2048, Grid Fit, Dot Chomp, Pixel Flow, Gem Pop and Zemb Run in it.
import type { Locator } from '@playwright/test';
import { findMove, startGems } from '@/android/arcade/solo/gemPop/rules';
import { startFlow } from '@/android/arcade/solo/pixelFlow/rules';
import { deckGeometry } from '@/android/arcade/solo/zembRun/pad';
import { boxOf, button, comeBack, expect, keptFiles, type Page, tapTwice, turnTo } from '../app';
import { drag, nextResult, score, startAnew, test } from './solo';

/** With this chance every piece of Grid Fit is a single block, and every new tile a 4 in the first free cell. */
const LOW = 0.01;

const best = (page: Page) => page.getByTestId('solo-best');

/** Puts down exactly these fingers, at places inside something; none lifts them all. */
async function fingersOn(page: Page, surface: Locator) {
  // Playwright's own tap knows one finger only. The DevTools protocol takes several at a time,
  // which holding and jumping or a resting thumb need.
  const device = await page.context().newCDPSession(page);
  const box = await boxOf(surface);
  // Points are measured from the corner of the surface, whose box is read only once, so it must
  // not move afterwards. A finger's id is its place in the list: to stay the same finger, it has
  // to keep that place in every call.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: { x: number; y: number }[]) =>
    device.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(({ x, y }, id) => ({ id, x: box.x + x, y: box.y + y })),
    });
  async function swipe(x: number, y: number, dx: number, dy: number) {
    await touch('touchStart', { x, y });
    await touch('touchMove', { x: x + dx, y: y + dy });
    await touch('touchEnd');
  }
  return { box, touch, swipe };
}

test('2048: swipes and keys merge; the score is shared, posted once, and the best of this game alone', async ({
  page,
  play,
}) => {
  await play('game2048', LOW);
  const posted: object[] = [];
  // The push stands last in the chain, so only POST calls to the arcade are noted, in the order
  // they were sent.
  page.on(
    'request',
    (call) => call.method() === 'POST' && call.url().includes('/arcade/') && posted.push(call.postDataJSON()),
  );

  const { swipe } = await fingersOn(page, page.getByLabel('2048 board, swipe to move'));
  // Goes from x 250 to x 50. The game starts with two 4s side by side, and the swipe joins them: 4
  // + 4 scores 8.
  await swipe(250, 200, -200, 0);
  await expect(score(page)).toHaveText('8');
  // A browser would take the first tap after a quick swipe for the end of its fling.
  await button(page, 'Undo (3)').tap();
  await expect(score(page)).toHaveText('0');
  await expect(best(page)).toHaveText('8');
  await page.keyboard.press('ArrowLeft');

  const download = page.waitForEvent('download');
  await button(page, 'Share this score').click();
  expect((await download).suggestedFilename()).toBe('zemb-arcade-score.png');
  // One entry after two merges and an undo: playing itself posts nothing, sharing does.
  await expect.poll(() => posted.length).toBe(1);

  // The highest score counts, as on the card.
  await button(page, 'Undo (2)').click();
  // The score is back at 0 while the best stays 8, so the result posted next shows which of the
  // two is counted.
  await expect(score(page)).toHaveText('0');
  // Listening starts before the new game does, or the answer could be missed.
  const result = nextResult(page);
  await startAnew(page);
  await result;
  await expect(score(page)).toHaveText('0');
  // A second new game follows with the score still at 0. The list of posts below has exactly two
  // entries, so an empty game is not reported.
  await button(page, 'New game').click();
  await expect
    .poll(
      async () =>
        (await (await page.request.get('/api/mobile/arcade/leaderboard?game=game2048')).json()).myBest,
    )
    .toBe(8);
  expect(posted).toMatchObject([
    { event: 'flex_share', game: 'game2048', score: 8 },
    { game: 'game2048', difficulty: 'normal', score: 8, won: false, recordSession: true },
  ]);

  // Removes the best that this browser remembers, so the 8 after the reload has to come from the
  // server.
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage))
      if (key.startsWith('zemb.arcade.best')) localStorage.removeItem(key);
  });
  await page.reload();
  await expect(best(page)).toHaveText('8');
  for (const other of ['game2048?difficulty=hard', 'candy']) {
    // A best of 0 is also what shows before the server has answered, so the check has to wait for
    // that answer.
    const answered = page.waitForResponse(/leaderboard/);
    await page.goto(`/arcade/solo/${other}`);
    await answered;
    await expect(best(page)).toHaveText('0');
  }
  await page.goto('/arcade/solo/chess');
  await expect(page).toHaveURL('/arcade');
});

test.describe('without a connection', () => {
  test.use({ expectedErrors: ['ERR_INTERNET_DISCONNECTED'] });

  test('a game goes on and keeps its best; a card that cannot be drawn says so', async ({ page, play }) => {
    await play('game2048', LOW);
    await expect(page.getByText('Best tile 4')).toBeVisible();
    await page.context().setOffline(true);
    await page.keyboard.press('ArrowLeft');
    await expect(score(page)).toHaveText('8');
    // Without a drawing context no card can be made. The change goes with the reload further down.
    await page.evaluate(() => Object.assign(HTMLCanvasElement.prototype, { getContext: () => null }));
    await button(page, 'Share this score').click();
    await expect(page.getByText("Couldn't share the card.")).toBeVisible();
    await startAnew(page);
    await expect(score(page)).toHaveText('0');
    await page.context().setOffline(false);
    await page.reload();
    await expect(best(page)).toHaveText('8');
  });
});

test('Grid Fit: pieces are dragged and tapped into place, and the game is there after a reload', async ({
  page,
  play,
}) => {
  await play('blockblast', LOW);
  // Cells count from 0 along the rows of eight, labels from 1: cell 9 is row 2, column 2.
  const cell = (index: number) => button(page, `Row ${Math.floor(index / 8) + 1} column ${(index % 8) + 1}`);
  const piece = button(page, 'Piece 2, 1 by 1');
  await expect(button(page, 'Level 2, locked')).toBeDisabled();

  // Dropped below the grid, it goes back.
  await drag(page, piece, 0, 90);
  // A trial click presses nothing but waits until the piece is at rest and can be clicked. Its box
  // is measured next and would be wrong while the piece is still gliding back.
  await piece.click({ trial: true });
  const [from, to] = [await boxOf(piece), await boxOf(cell(0))];
  // The piece floats a cell above its finger, wherever the thumb lies that holds the phone.
  const { touch } = await fingersOn(page, page.locator('body'));
  const thumb = { x: 4, y: 300 };
  // The resting thumb lands first and stays first in the list, so the finger that drags is the
  // second one throughout.
  await touch('touchStart', thumb);
  await touch('touchStart', thumb, { x: from.x + 20, y: from.y + 10 });
  await touch('touchMove', thumb, { x: to.x + 22, y: to.y + 88 });
  await touch('touchEnd');
  await expect(cell(0)).toBeDisabled();
  await expect(score(page)).toHaveText('1');

  // Only the top row is used. With the piece dragged there before, 32 single blocks fill it four
  // times over, and it has to clear after every eighth, or the next click would meet a taken cell.
  for (let index = 1; index < 32; index += 1) await cell(index % 8).click();
  await expect(page.getByText('Stage 2')).toBeVisible();
  await expect(button(page, 'Level 1')).toHaveAttribute('aria-pressed', 'true');
  const reached = await score(page).innerText();
  // Hiding the page is what makes the game write itself down here. The file is awaited, so the
  // reload cannot overtake it.
  await turnTo(page, 'hidden');
  await expect.poll(() => keptFiles(page)).toContainEqual(expect.stringContaining('solo-game.blockblast'));
  await page.reload();
  await expect(page.getByText('Stage 2')).toBeVisible();
  await expect(score(page)).toHaveText(reached);
  await button(page, 'Level 1').click();
  await button(page.getByRole('alertdialog'), 'New game').click();
  await expect(page.getByText('Stage 1')).toBeVisible();
  // Locked at the start, this level can be chosen now. The trial shows that without leaving the
  // game.
  await button(page, 'Level 2').click({ trial: true });
});

test('a game is also written down while it is played: a browser may drop what a closing page writes', async ({
  page,
  play,
}) => {
  await page.clock.install();
  await play('sudoku', 0.44);
  // The page is neither hidden nor closed in these 20 seconds, so the file can only come from the
  // running game.
  await page.clock.runFor(20_000);
  await expect.poll(() => keptFiles(page)).toContainEqual(expect.stringContaining('solo-game.sudoku'));
});

test('Dot Chomp: a swipe starts it; a tap and leaving the app pause it', async ({ page, play }) => {
  await play('pacman', 0.5, 'easy');
  const maze = page.getByLabel('Maze, swipe to turn');
  await (await fingersOn(page, maze)).swipe(100, 100, 60, 0);
  await expect(score(page)).not.toHaveText('0');
  await maze.tap();
  await expect(page.getByText('Swipe to start')).toBeVisible();
  // An arrow key goes on with the paused game just as a swipe does. It has to be running again, or
  // coming back to the app would find it paused already.
  await page.keyboard.press('ArrowLeft');
  await expect(page.getByText('Tap to pause')).toBeVisible();
  await comeBack(page);
  await expect(page.getByText('Swipe to start')).toBeVisible();
});

test('Pixel Flow: a double tap sends one shooter out of the queue, and it takes cells', async ({
  page,
  play,
}) => {
  // The same rules and the same chance give the test the very queue that the page shows, so it
  // knows how many shots the second shooter has.
  const { queue } = startFlow('normal', await play('flow', 0.5));
  await button(page, '2× speed').click();
  await tapTwice(button(page, `Shooter, ${queue[1].ammo} shots`));
  // One fewer, not two: the second tap must not send out the shooter that has moved up into the
  // place of the first.
  await expect(page.getByText(`Queue · ${queue.length - 1}`)).toBeVisible();
  await expect(score(page)).not.toHaveText('0');
});

test('Gem Pop: a swap that makes no line is free, one that does scores', async ({ page, play }) => {
  const chance = await play('candy', 0.5);
  // The board is worked out here from the chance the page was given, so the move that is found
  // also exists on the screen.
  const [from, to] = findMove(startGems('normal', chance))!;
  const { box, swipe } = await fingersOn(page, page.getByLabel('Gem board, swipe to swap'));
  const size = box.width / 8;
  // Starts in the middle of the last column and goes right, where there is no neighbour to swap
  // with.
  await swipe(7.5 * size, size / 2, 25, 0);
  // The move goes either to the next cell on the right or down. From 10 to 11, for example, the
  // swipe starts 2.5 cells across and 1.5 down and goes right.
  const across = to === from + 1;
  await swipe(
    ((from % 8) + 0.5) * size,
    (Math.floor(from / 8) + 0.5) * size,
    across ? 30 : 0,
    across ? 0 : 30,
  );
  await expect(score(page)).not.toHaveText('0');
  await expect(page.getByText('Moves 24')).toBeVisible();
});

test('Zemb Run: two thumbs run and jump; the music follows the pause and leaves with the game', async ({
  page,
  play,
  stopTime,
}) => {
  // Has to be in place before the page's own scripts run, since it replaces the methods with which
  // the game starts and stops its sounds.
  await page.addInitScript(() => {
    const loops = new Map<AudioBufferSourceNode, GainNode>();
    const { stop } = AudioBufferSourceNode.prototype;
    const connect: (to: AudioNode) => AudioNode = AudioBufferSourceNode.prototype.connect;
    Object.assign(AudioBufferSourceNode.prototype, {
      connect(this: AudioBufferSourceNode, volume: GainNode) {
        // Only looping sources count as music; single sounds pass through unnoted. The node it is
        // connected to is kept, as the volume is read from there.
        if (this.loop) loops.set(this, volume);
        return connect.call(this, volume);
      },
      stop(this: AudioBufferSourceNode) {
        loops.delete(this);
        stop.call(this);
      },
    });
    // A gain is stored as a 32-bit float, so 0.12 reads back as 0.1199999…, and rounding makes it
    // comparable.
    const music = () => [...loops.values()].map(({ gain }) => Number(gain.value.toFixed(2)));
    Object.assign(window, { music });
  });
  const music = () => page.evaluate('music()');
  await page.clock.install();
  await play('jump_run', 0.5, 'easy');
  await expect.poll(music).toEqual([0.12]);
  await stopTime();
  await button(page, 'New game').tap();

  const { box, touch } = await fingersOn(page, page.getByTestId('deck'));
  // Worked out with the game's own function from the size of the deck, so the thumbs find the
  // controls on any screen.
  const { cross, reach, a } = deckGeometry(box.width, box.height);
  const right = { x: cross.x + 0.8 * reach, y: cross.y };
  await touch('touchStart', right);
  // A jump after 0.85 to 1.2 seconds of running reaches the first coin block.
  await page.clock.runFor(1030);
  // The running thumb is listed first again and so stays down while the second one lands. Without
  // it the jump would go straight up.
  await touch('touchStart', right, a);
  await page.clock.runFor(500);
  await touch('touchEnd');
  await expect(score(page)).not.toHaveText('0');
  await page.clock.resume();

  await button(page, 'START').tap();
  await expect(page.getByText('PAUSED')).toBeVisible();
  // An empty list means that the loop was stopped. One that was merely turned down would still
  // show as 0.
  await expect.poll(music).toEqual([]);
  await button(page, 'RESUME').tap();
  await expect.poll(music).toEqual([0.12]);
  await comeBack(page);
  // Nobody pressed START this time, so the button is there only because leaving the app has paused
  // the game.
  await button(page, 'RESUME').tap();

  await button(page, 'SELECT').tap();
  await button(page, 'New game').tap();
  // The skin chosen with SELECT has to outlast the new game.
  await expect(button(page, 'Skin: classic or Zemb')).toHaveAttribute('aria-pressed', 'true');
  await button(page, 'Back').tap();
  // Music is playing when "Back" is tapped, so this shows that leaving the game stops it without a
  // pause first.
  await expect.poll(music).toEqual([]);
});
