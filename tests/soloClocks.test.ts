// What opens over a solo game, or takes its player elsewhere, costs no life and no second.
import type { SoloGame } from '@/android/arcade/catalogue';
import { expect, type Page } from './app';
import { button, stopTime, test } from './solo';

/** Every game with a clock, and what starts it where opening it is not enough. */
const CLOCKS: [game: SoloGame, start?: (page: Page) => Promise<void>][] = [
  ['snake', (page) => page.keyboard.press('ArrowRight')],
  ['tetris', (page) => button(page, 'Start').click()],
  ['pacman', (page) => page.keyboard.press('ArrowLeft')],
  [
    'minesweeper',
    (page) =>
      page
        .getByRole('button', { name: /^(Hidden 1|\d)$/ })
        .first()
        .click(),
  ],
  [
    'flow',
    (page) =>
      page
        .getByRole('button', { name: /shooter/i })
        .first()
        .click(),
  ],
  ['triple'],
  ['loop'],
  ['sudoku'],
  ['solitaire', (page) => button(page, 'Stock').click()],
  [
    'jump_run',
    async (page) => {
      // It stays paused for whoever comes back.
      const resume = button(page, 'RESUME');
      if (await resume.isVisible()) await resume.click();
    },
  ],
];

/** What the page shows, as a short sum that a failure can print. */
const picture = (page: Page) =>
  page.evaluate(async () => {
    const app = document.querySelector('#root')!;
    const drawn = [...app.querySelectorAll('canvas')].map((canvas) => canvas.toDataURL());
    const sum = await crypto.subtle.digest(
      'SHA-1',
      new TextEncoder().encode([app.innerHTML, ...drawn].join()),
    );
    return new Uint8Array(sum).join(' ');
  });

/** The picture once two looks find the same: while the clock stands, only what is still being loaded changes it. */
async function settled(page: Page) {
  let seen = '';
  const look = async () => {
    const before = seen;
    seen = await picture(page);
    return seen === before;
  };
  await expect.poll(look, { intervals: [300] }).toBe(true);
  return seen;
}

/** How many things still fade or slide, by the browser's own time; what has faded away leaves the page after that. */
const moving = (page: Page) =>
  page.evaluate(
    () =>
      document.getAnimations().filter(({ playState, effect }) => {
        const { endTime } = effect!.getComputedTiming();
        return playState === 'running' && endTime !== Number.POSITIVE_INFINITY;
      }).length,
  );

const show = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

for (const [game, start] of CLOCKS) {
  test(`${game} rests behind a dialog and in the background`, async ({ page, play }) => {
    await page.clock.install();
    await play(game, 0.5);
    await stopTime(page);
    const leave = {
      dialog: () => button(page, 'Arcade settings').click(),
      background: () => show(page, 'hidden'),
    };
    const comeBack = { dialog: () => page.keyboard.press('Escape'), background: () => show(page, 'visible') };
    for (const way of ['dialog', 'background'] as const) {
      await start?.(page);
      const started = await picture(page);
      await page.clock.runFor(1100);
      expect(await picture(page)).not.toBe(started);
      await leave[way]();
      await page.clock.runFor(500);
      await expect.poll(() => moving(page)).toBe(0);
      await page.clock.runFor(500);
      const left = await settled(page);
      await page.clock.runFor(20_000);
      expect(await picture(page)).toBe(left);
      await comeBack[way]();
    }
  });
}
