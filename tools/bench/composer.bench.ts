/*
 * Measures how long the composer takes from the tap on Photo until its caption field is on the
 * page. Each round closes it again and waits for the home address, where the next round starts.
 * The first opening is reported by itself, apart from the median of the later ones.
 */
import type { Page } from '@playwright/test';
import { inBrowser } from './inBrowser';
import { percentile } from './percentile';

const OPENINGS = 11;

/** From the tap on a tile of the fan until the frame after the caption field came into the page. */
async function opening(page: Page): Promise<number> {
  await page.getByRole('button', { name: 'Create a post' }).click();
  const tile = page.getByRole('button', { name: 'Photo', exact: true });
  // A trial click waits until the tile can be clicked without clicking it, which keeps that wait
  // out of the time.
  await tile.click({ trial: true });
  const time = await tile.evaluate(async (element: HTMLElement) => {
    const start = performance.now();
    element.click();
    while (!document.querySelector('textarea[aria-label=Caption]')) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  });
  await page.getByRole('button', { name: 'Close composer' }).click();
  await page.waitForURL('/');
  return time;
}

export default () =>
  inBrowser('maya_rose', async (page) => {
    await page.goto('/');
    await page.getByRole('button', { name: 'Skip tour' }).click();
    const times: number[] = [];
    // Runs one opening beyond OPENINGS: twelve are timed, and eleven remain for the median.
    while (times.length <= OPENINGS) times.push(await opening(page));
    const [first, ...later] = times;
    return [
      {
        what: 'from the tap to a composer that takes typing, second time, median',
        figure: percentile(later, 0.5),
        aim: '150 ms',
      },
      { what: 'the first time, which fetches it', figure: `${Math.round(first)} ms`, aim: '' },
    ];
  });
