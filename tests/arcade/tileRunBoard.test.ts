/*
 * Drives the board of a tile game by taps, fingers, mouse and keys, and reads the result back from
 * the numbers in the sets. Places are measured on the page by middleOf and passed on through touch
 * or drag. The online tests start from staged, which fixes both hands and the one set on the
 * table, so the sets after a move can be written down beforehand. The offline tests take whatever
 * is dealt.
 */
import type { Locator } from '@playwright/test';
import { allTiles } from '@/android/arcade/tileRun/sets';
import { boxOf, button, inNoTime } from '../app';
import { expect, type Page, test } from './table';

// A phone held sideways. The fixed points further down, such as 500, 180, are reckoned in a window
// of this size.
test.use({ viewport: { width: 844, height: 390 } });

type Point = { x: number; y: number };

/**
 * The name blue-7 stands for the id blue-7-0. A name that no tile has gives undefined in the list,
 * without an error here.
 */
const tiles = (...names: string[]) => names.map((name) => allTiles().find(({ id }) => id === `${name}-0`));
const tile = (page: Page, name: string) => page.getByTestId(`${name}-0`);
/**
 * Matches the button while it is enabled, so waiting for it also means waiting until the player
 * may draw.
 */
const draw = (page: Page) => page.getByRole('button', { name: /^Draw a tile/, disabled: false });
const sets = (page: Page) => page.getByTestId('set');

/** A tile that changes its place is drawn anew; the old one then measures as nothing, and a poll asks again. */
async function middleOf(locator: Locator): Promise<Point> {
  const { x, y, width, height } = await locator.evaluate((element) => element.getBoundingClientRect());
  return { x: x + width / 2, y: y + height / 2 };
}

/** Real touches: each step holds the places of all fingers that are down. */
async function touch(page: Page, ...steps: Point[][]) {
  const device = await page.context().newCDPSession(page);
  for (const [step, touchPoints] of steps.entries()) {
    // Step 0 puts the fingers down and the later steps move them: [[a], [b]] becomes a start at a,
    // a move to b and then the end.
    await device.send('Input.dispatchTouchEvent', { type: step ? 'touchMove' : 'touchStart', touchPoints });
  }
  await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

async function drag(page: Page, from: Locator, to: Locator | Point) {
  // It waits until that stands still.
  await from.hover({ trial: true });
  // A target with an x is a bare point and is used as it stands; anything else is a locator, whose
  // middle is measured now.
  await touch(page, [await middleOf(from)], ['x' in to ? to : await middleOf(to)]);
}

/** A drag that is over within one frame. */
const flick = (target: Locator) =>
  target.evaluate(async (element) => {
    const { x, y } = element.getBoundingClientRect();
    // Offsets from the tile's left edge: pressed at 5, moved to 25 and let go there, so the
    // pointer travels 20 pixels. The events are sent without a pause between them, and no frame
    // can be drawn in the middle of the drag.
    const steps = { mousedown: 5, mousemove: 25, mouseup: 25 };
    for (const [type, by] of Object.entries(steps))
      element.dispatchEvent(
        new MouseEvent(type, { bubbles: true, buttons: 1, clientX: x + by, clientY: y + 5 }),
      );
    // Three frames give the page time to draw whatever the drag has left behind, before the caller
    // looks.
    for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  });

async function menu(page: Page, entry: string) {
  await button(page, 'Tile Run options').click();
  await page.getByRole('menuitem', { name: entry }).click();
  // Waits until no dialog is left, so this suits entries that open none. Report and Table chat are
  // clicked without this helper for that reason.
  await expect(page.getByRole('dialog')).toHaveCount(0);
}

/**
 * Hands and hasMelded go by seat: 0 is Noura with the given rack, 1 is Sami, who has opened
 * already. The table holds a single run, blue 4 to 7.
 */
const staged = (rack: string[], melded: boolean) => ({
  game: 'tile_run' as const,
  players: ['noura', 'sami'],
  maxPlayers: 2,
  state: {
    hands: { 0: tiles(...rack), 1: tiles('chalk-1', 'chalk-13') },
    hasMelded: { 0: melded, 1: true },
    tableSets: [{ id: 'old', tiles: tiles('blue-4', 'blue-5', 'blue-6', 'blue-7') }],
  },
});

test('Tile Run is played against bots to its scores', async ({ offlineTable }) => {
  const page = await offlineTable('tile_run', { players: '4' });
  const result = page.getByTestId('result-card');
  await expect(page.getByText('Open with 30+ points')).toBeVisible();
  await expect(button(page, 'Auto')).toHaveCount(0);
  // The player does nothing but draw. Each round waits for whichever comes first, the next turn or
  // the result, and the result ends the loop.
  for (;;) {
    await expect(draw(page).or(result)).toBeVisible();
    if (await result.isVisible()) break;
    await draw(page).click();
  }
  await expect(page.getByText(/^Bot \d wins$/)).toBeVisible();
  // Of the four players three end with a minus, that is, all but the winning bot.
  await expect(page.getByText(/^-\d+$/)).toHaveCount(3);
});

test('a phone that is turned over a match has room for larger tiles', async ({ page, offlineTable }) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await offlineTable('tile_run');
  const first = page.getByTestId('rack').getByRole('button').first();
  const width = async () => (await boxOf(first)).width;
  expect(await width()).toBeLessThan(28);
  await page.setViewportSize({ width: 844, height: 390 });
  // The same page is turned without a reload, and the width is polled because the new layout may
  // come a little after the resize.
  await expect.poll(width).toBeGreaterThan(30);
});

test('an opening is laid by taps and the hint; until then the old sets cannot be touched', async ({
  onlineTable,
}) => {
  // The gold run adds up to 10 + 11 + 12 = 33, enough for an opening of 30 points; blue-8 is the
  // tile that would fit the old set.
  const table = await onlineTable(staged(['gold-10', 'blue-8', 'gold-12', 'gold-11'], false));
  const page = await table.open('noura');
  await tile(page, 'blue-7').tap();
  await drag(page, tile(page, 'blue-8'), sets(page));
  // Neither the tap on a table tile nor the drag onto the old set has picked up or laid anything,
  // so there is nothing to cancel or undo.
  await expect(button(page, 'Cancel')).toHaveCount(0);
  await expect(button(page, 'Undo')).toBeDisabled();

  await tile(page, 'blue-8').tap();
  await button(page, 'Add to this set').click();
  // A set's text is its numbers run together: 45678 is blue 4 to 8.
  await expect(sets(page)).toHaveText(['45678']);
  await expect(draw(page)).toBeVisible();
  await menu(page, 'Hint');
  await button(page, 'New set').click();
  // The 8 is off the old set again, and the gold run lies as a set of its own.
  await expect(sets(page)).toHaveText(['4567', '101112']);
  await button(page, 'Undo').click();
  // One undo takes the whole run back, after which nothing of the turn is left to reset.
  await expect(button(page, 'Reset turn')).toBeDisabled();
  await menu(page, 'Hint');
  await button(page, 'New set').click();
  await button(page, 'Play turn').click();
  await expect(page.getByText('Noura played 3 tiles')).toBeVisible();

  const before = await middleOf(tile(page, 'blue-8'));
  // The tile is dropped 5 × 35.5 = 177.5 pixels further right at the same height, and has to stay
  // there to within half a pixel.
  await drag(page, tile(page, 'blue-8'), { x: before.x + 5 * 35.5, y: before.y });
  await expect.poll(async () => (await middleOf(tile(page, 'blue-8'))).x).toBeCloseTo(before.x + 5 * 35.5, 0);
  await button(page, 'Auto').click();
  await button(page, "I'm back").click();
  await expect(button(page, 'Auto')).toBeVisible();

  await button(page, 'Tile Run options').click();
  await page.getByRole('menuitem', { name: 'Report' }).click();
  await button(page, 'Harassment').click();
  // The match runs to its end while the report is still open; the result must not wipe out the
  // reason that was chosen.
  await table.playOn({ until: 'finished' });
  await expect(page.getByTestId('result-card')).toBeVisible();
  await expect(button(page, 'Harassment')).toHaveAttribute('aria-pressed', 'true');
});

test('the table is rearranged by finger and mouse, and the last tile wins', async ({
  onlineTable,
  server,
}) => {
  const table = await onlineTable(staged(['gold-7', 'crimson-7', 'blue-3'], true));
  const page = await table.open('noura');
  await expect(page.getByText(/^▮ 3 · \d+s$/)).toBeVisible();
  await server.callAs('sami', `arcade/rooms/${table.id}/messages`, { channel: 'town', body: 'Hurry!' });
  // The chat has no button of its own beside this board.
  await expect(button(page, 'Tile Run options')).toHaveAccessibleDescription('Something is new');
  await button(page, 'Tile Run options').click();
  await page.getByRole('menuitem', { name: 'Table chat' }).click();
  await button(page, 'Close').click();
  await expect(button(page, 'Tile Run options')).toHaveAccessibleDescription('');
  // Taking the 7 out of the run leaves 4, 5, 6 behind and starts a set with the 7 alone.
  await drag(page, tile(page, 'blue-7'), { x: 500, y: 180 });
  await expect(sets(page)).toHaveText(['456', '7']);
  const missedBy = async () => {
    const { x, y } = await middleOf(tile(page, 'blue-7'));
    // The straight distance from the point of the drop: 12 pixels across and 16 down make 20,
    // which would already be too far.
    return Math.hypot(x - 500, y - 180);
  };
  await expect.poll(missedBy).toBeLessThan(20);

  // By mouse first; the same tile then goes back to the rack by finger and is laid a second time
  // by finger.
  await tile(page, 'gold-7').dragTo(tile(page, 'blue-7'));
  await expect(sets(page)).toHaveText(['456', '77']);
  await drag(page, tile(page, 'gold-7'), { x: 400, y: 360 });
  await expect(sets(page)).toHaveText(['456', '7']);
  await drag(page, tile(page, 'gold-7'), tile(page, 'blue-7'));
  await expect(sets(page)).toHaveText(['456', '77']);
  // A tap and the Enter key find the fitting place themselves: the third 7 joins the pair, and the
  // 3 goes in front of 4, 5, 6.
  await tile(page, 'crimson-7').tap();
  await tile(page, 'blue-3').press('Enter');
  await expect(sets(page)).toHaveText(['3456', '777']);
  await expect(page.getByTestId('carried')).toHaveCount(0);
  await button(page, 'Play turn').click();
  await expect(page.getByTestId('result-card')).toContainText('You won');
});

test('sets are moved by their handles, and the table is panned, zoomed and put in rows', async ({
  onlineTable,
}) => {
  const table = await onlineTable(staged(['chalk-9'], true));
  const page = await table.open('noura');
  const handle = page.getByLabel('Move this set');
  const place = () => middleOf(handle);
  await handle.hover({ trial: true });
  const { x, y } = await place();
  // The handle is gripped in its middle, so its middle must end exactly where the finger does.
  await drag(page, handle, { x: x + 200, y: y + 100 });
  await expect.poll(place).toEqual({ x: x + 200, y: y + 100 });
  // An empty spot is dragged by -50, -30. The set had moved by 200, 100 and so now stands at 150,
  // 70 from its first place.
  await touch(page, [{ x: 600, y: 200 }], [{ x: 550, y: 170 }]);
  await expect.poll(place).toEqual({ x: x + 150, y: y + 70 });
  await button(page, '100% · Center').click();

  // The distance between the two fingers is twice the argument: it shrinks from 160 to 80 pixels,
  // by half. The check accepts 50% to 69%.
  const fingers = (apart: number) => [600 - apart, 600 + apart].map((at) => ({ x: at, y: 100 }));
  await touch(page, fingers(80), fingers(80), fingers(60), fingers(40));
  await expect(button(page, /^[56]\d% · Center$/)).toBeVisible();
  await page.mouse.move(600, 100);
  await page.mouse.wheel(0, -2000);
  await expect(button(page, '180% · Center')).toBeVisible();
  await inNoTime(page, () => page.mouse.dblclick(700, 60));
  // The double click undoes the zoom, while the set keeps the 200, 100 by which its handle moved
  // it.
  await expect.poll(place).toEqual({ x: x + 200, y: y + 100 });

  await menu(page, 'Hint');
  // A 9 fits neither end of blue 4 to 7, and it is the only tile in the hand.
  await expect(page.getByText('No easy play: rearrange the table, or draw.')).toBeVisible();
  await menu(page, 'Organized rows');
  // The reload shows that the choice of rows is remembered; in rows the sets have no handles.
  await page.reload();
  await expect(sets(page)).toHaveCount(1);
  await expect(handle).toHaveCount(0);

  await flick(tile(page, 'chalk-9'));
  await expect(page.getByTestId('carried')).toHaveCount(0);
  // The turn runs out while a tile is in the air.
  await tile(page, 'blue-7').hover();
  await page.mouse.down();
  await page.mouse.move(500, 200);
  await expect(page.getByTestId('carried')).toBeVisible();
  // The turn passes to Sami's seat and the held tile's set vanishes, all with the mouse button
  // still down. The tile in the air must go as well.
  await table.playOn({ state: { turnSeat: 1, turnCount: 1, tableSets: [] } });
  await expect(page.getByTestId('carried')).toHaveCount(0);
});
