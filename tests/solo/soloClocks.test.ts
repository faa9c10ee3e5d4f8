// What opens over a solo game, or takes its player elsewhere, costs no life and no second.
import type { SoloGame } from '@/android/arcade/catalogue';
import { button, expect, type Page } from '../app';
import { test } from './solo';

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

/**
 * What the game shows: a line for each element, so that a failure names the one that moved, and a short sum for each
 * canvas. What has left it fades out by the browser's own time, which does not stop.
 */
const picture = (page: Page) =>
  page.getByTestId('solo-board').evaluate(async (board) => {
    const drawn = [...board.querySelectorAll('canvas')].map(async (canvas) => {
      const sum = await crypto.subtle.digest('SHA-1', new TextEncoder().encode(canvas.toDataURL()));
      return new Uint8Array(sum).join(' ');
    });
    const still = board.cloneNode(true) as HTMLElement;
    for (const leaving of still.querySelectorAll('[inert]')) leaving.remove();
    const lines = still.innerHTML.replaceAll('><', '>\n<');
    return [lines, ...(await Promise.all(drawn))].join('\n');
  });

/** Once all that is known by now has been drawn. */
async function lastPicture(page: Page) {
  for (let before = ''; ; ) {
    const now = await picture(page);
    if (now === before) return now;
    before = now;
  }
}

const show = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

/** Another window beside the page takes the keyboard, or gives it back. */
const giveFocus = (page: Page, focused: boolean) =>
  page.evaluate((value) => {
    document.hasFocus = () => value;
    window.dispatchEvent(new Event(value ? 'focus' : 'blur'));
  }, focused);

for (const [game, start] of CLOCKS) {
  test(`${game} rests behind a dialog, in the background and beside another window`, async ({
    page,
    play,
    callsEnd,
    stopTime,
  }) => {
    await page.clock.install();
    await play(game, 0.5);
    await stopTime();
    const leave = {
      dialog: () => button(page, 'Arcade settings').click(),
      background: () => show(page, 'hidden'),
      beside: () => giveFocus(page, false),
    };
    const comeBack = {
      dialog: () => page.keyboard.press('Escape'),
      background: () => show(page, 'visible'),
      beside: () => giveFocus(page, true),
    };
    for (const way of ['dialog', 'background', 'beside'] as const) {
      await start?.(page);
      const started = await picture(page);
      await page.clock.runFor(1100);
      expect(await picture(page)).not.toBe(started);
      await leave[way]();
      await callsEnd();
      const left = await lastPicture(page);
      // In one leap, a call that begins on its way would end as unanswered, and the notice of that would move the board.
      for (let seconds = 0; seconds < 20; seconds += 4) {
        await page.clock.runFor(4000);
        await callsEnd();
      }
      expect(await picture(page)).toBe(left);
      await comeBack[way]();
    }
  });
}
