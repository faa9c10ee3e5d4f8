/*
 * Watches the frames of five solo games while they are played, each at full speed and again with
 * the CPU slowed. Every game has a start function that sets it going and returns, and frameFigure
 * then watches what is under way.
 */
import type { Page } from '@playwright/test';
import { frameFigure, inBrowser } from '../inBrowser';
import type { BenchRow } from '../run';

const SECONDS = 3;

async function launchShooters(page: Page) {
  for (let launched = 0; launched < 4; launched += 1)
    await page
      .getByRole('button', { name: /^Shooter/ })
      .last()
      .dispatchEvent('click');
}

/** Presses the buttons whose labels begin so, in turn and on a steady beat, for as long as frames are watched. */
const pressing = (labels: string[], every: number) => (page: Page) =>
  page.evaluate(
    (plan) => {
      // Only sets the timers and returns, so the presses go on while frames are watched. At 120
      // ms, 3 seconds hold about 25 presses, which is five times through the five labels. The beat
      // ends by itself and does not run on into the next game.
      let turn = 0;
      const beat = setInterval(() => {
        const label = plan.labels[turn++ % plan.labels.length];
        document.querySelector<HTMLElement>(`[aria-label^="${label}"]`)!.click();
      }, plan.every);
      setTimeout(() => clearInterval(beat), plan.length);
    },
    { labels, every, length: SECONDS * 1000 },
  );

/** Each game, and what sets it going. */
const GAMES: [name: string, id: string, start: (page: Page) => Promise<void>][] = [
  ['Zemb Run', 'jump_run', (page) => page.keyboard.down('ArrowRight')],
  ['Dot Chomp', 'pacman', (page) => page.keyboard.press('ArrowRight')],
  ['Pixel Flow', 'flow', launchShooters],
  ['Stack Drop', 'tetris', pressing(['Left', 'Rotate', 'Right', 'Soft drop', 'Hard drop'], 120)],
  ['Loop Sort', 'loop', pressing(['Shuttle 1', 'Shuttle 2', 'Shuttle 3'], 400)],
];

export default () =>
  inBrowser('layla_n', async (page) => {
    const rows: BenchRow[] = [];
    for (const [name, id, start] of GAMES) {
      await page.goto(`/arcade/solo/${id}?difficulty=easy`);
      await page.getByRole('button', { name: "Got it, let's play" }).click();
      await page.getByRole('dialog').waitFor({ state: 'hidden' });
      // Full speed has to come first, as the slowed row calls itself the same as the row above it.
      // Each pass begins a new game, so the second does not carry on from the first.
      for (const slowed of [1, 4]) {
        await page.getByRole('button', { name: 'New game' }).click();
        await start(page);
        rows.push({
          what: slowed === 1 ? `${name} while it is played: frame` : 'The same with the CPU slowed 4×',
          figure: await frameFigure(page, SECONDS, slowed),
          aim: 'p95 17 ms',
        });
        // Zemb Run holds the key down for the whole measurement, and it must be up before the next
        // start.
        await page.keyboard.up('ArrowRight');
      }
    }
    return rows;
  });
