// Phones take their edges for themselves: whatever a solo game is played with shows between these.
import { SOLO_GAMES } from '@/android/arcade/catalogue';
import { startSudoku } from '@/android/arcade/solo/sudoku/rules';
import { boxOf, button, expect, goTo, type Page } from '../app';
import { test } from './solo';

/**
 * All four are CSS pixels; top and bottom are the strips along the edges in which nothing of a
 * game may lie.
 */
type Phone = [width: number, height: number, top: number, bottom: number];
const LOW: Phone = [360, 640, 24, 48];

/**
 * Call it before the game is opened. The insets go through a DevTools session, which Playwright
 * offers only for Chromium.
 */
async function takeUp(page: Page, [width, height, top, bottom]: Phone) {
  await page.setViewportSize({ width, height });
  const device = await page.context().newCDPSession(page);
  const insets = { top, bottom, topMax: top, bottomMax: bottom };
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets });
}

for (const phone of [LOW, [390, 844, 47, 34]] satisfies Phone[]) {
  const [width, height, top, bottom] = phone;
  test(`all of every solo game shows on ${width} × ${height} points`, async ({ page, server, openAs }) => {
    await server.people({ username: 'noura' });
    await takeUp(page, phone);
    // This test does without `play`, which would click the introduction away, so each game's
    // introduction is marked as seen before the page's scripts run.
    await page.addInitScript((games) => {
      for (const game of games) localStorage.setItem(`zemb.arcade.gameIntro.v1.${game}`, '1');
    }, SOLO_GAMES);
    await openAs('noura', '/arcade');
    for (const game of SOLO_GAMES) {
      await goTo(page, `/arcade/solo/${game}`);
      await expect(page).toHaveURL(new RegExp(game));
      await expect(page.getByLabel('Loading')).toHaveCount(0);
      const board = page.getByTestId('solo-board').last();
      await expect
        .poll(async () => {
          const { y, height: high } = await boxOf(board);
          // On the low phone a board must begin at 80 or below (24 + 56) and end by 592 (640 -
          // 48). The least height of 300 keeps a board that has not yet been laid out from
          // passing.
          return high > 300 && y >= top + 56 && y + high <= height - bottom;
        }, game)
        .toBe(true);
      await page.goBack();
      await expect(page).toHaveURL('/arcade');
    }
  });
}

test('so do the final score and the next game, though the end moves the page', async ({ page, play }) => {
  await takeUp(page, LOW);
  // `play` hands back the pinned chance, so the same rules yield the page's own board here. The
  // digits are held against the first empty cell, as the test selects none.
  const { board, solution } = startSudoku('normal', await play('sudoku', 0.44));
  // In turn, or two would count as a double tap.
  const wrong = [1, 2, 3].filter((digit) => digit !== solution[board.indexOf(0)]);
  for (const mistakes of [1, 2, 3]) {
    // Waits until the mistake before has been counted. Ahead of the first tap there is nothing to
    // wait for.
    if (mistakes > 1) await expect(page.getByText(`Mistakes ${mistakes - 1}/3`)).toBeVisible();
    await button(page, new RegExp(`^${wrong[mistakes % 2]}, \\d left`)).tap();
  }
  // The score's card has no room beside the game.
  await expect(page.getByText('Score 0')).toBeInViewport({ ratio: 1 });
  await button(page.getByTestId('solo-board'), 'New game').tap();
  await expect(page.getByText('Mistakes 0/3')).toBeVisible();
  const [, height, , bottom] = LOW;
  await expect
    .poll(async () => {
      const hint = await boxOf(button(page, 'Hint (3)'));
      return hint.y + hint.height <= height - bottom;
    })
    .toBe(true);
});
