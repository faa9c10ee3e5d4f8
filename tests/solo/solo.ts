// Opens a solo game with chance pinned to one number, so that the rules tell a test what lies on the screen.
import type { Locator } from '@playwright/test';
import type { SoloGame } from '@/android/arcade/catalogue';
import { test as base, boxOf, button, callsOf, expect, type Page } from '../app';

export const test = base.extend<{
  play(game: SoloGame, chance: number, difficulty?: string): Promise<() => number>;
  callsEnd(): Promise<void>;
  /** From here on the page's clock, installed beforehand, moves only when the test runs it. */
  stopTime(): Promise<void>;
}>({
  callsEnd: async ({ page }, use) => use(callsOf(page)),
  stopTime: async ({ page, callsEnd }, use) =>
    use(async () => {
      // A long leap would end a call that has just begun as unanswered, and the notice of that would move the game.
      await callsEnd();
      await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 5000);
    }),
  play: async ({ server, openAs, page }, use) => {
    await use(async (game, chance, difficulty = 'normal') => {
      await server.people({ username: 'noura' });
      await page.addInitScript((pinned) => Object.assign(Math, { random: () => pinned }), chance);
      await openAs('noura', `/arcade/solo/${game}?difficulty=${difficulty}`);
      await button(page, "Got it, let's play").click();
      // The game's own code comes after its page.
      await expect(page.getByLabel('Loading')).toHaveCount(0);
      return () => chance;
    });
  },
});

export const score = (page: Page) => page.getByTestId('solo-score');

/** Begins anew over a game that would be lost, and says so. */
export async function startAnew(page: Page) {
  await button(page, 'New game').click();
  await button(page.getByRole('alertdialog'), 'New game').click();
}

export const nextResult = async (page: Page) =>
  (
    await page.waitForRequest(
      (call) => call.method() === 'POST' && call.url().endsWith('/arcade/leaderboard'),
    )
  ).postDataJSON();

/** Presses the mouse on the upper edge of something, moves it and lets go. */
export async function drag(page: Page, from: Locator, dx: number, dy: number) {
  await from.hover({ position: { x: 20, y: 10 } });
  const { x, y } = await boxOf(from);
  await page.mouse.down();
  await page.mouse.move(x + 20 + dx, y + 10 + dy, { steps: 3 });
  await page.mouse.up();
}
