import type { Locator, Page } from '@playwright/test';
import { percentile } from './percentile';
import type { BenchRow } from './run';

export const OPENINGS = 7;

/** From the finger's lifting until the frame after `content` came into the page. It goes back afterwards. */
export async function tapTime(page: Page, control: Locator, content: string): Promise<number> {
  await control.click({ trial: true });
  const watch = await page.evaluateHandle((selector) => {
    if (document.querySelector(selector)) throw new Error(`${selector} is there before the tap.`);
    let tapped = 0;
    addEventListener('pointerup', ({ timeStamp }) => (tapped = timeStamp), { capture: true, once: true });
    const time = new Promise<number>((resolve, reject) => {
      setTimeout(() => reject(new Error(`${selector} did not come.`)), 20_000);
      const changes = new MutationObserver(() => {
        if (!document.querySelector(selector)) return;
        changes.disconnect();
        requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - tapped)));
      });
      changes.observe(document, { childList: true, subtree: true });
    });
    return { time };
  }, content);
  await control.click();
  const time = await watch.evaluate(({ time }) => time);
  await page.waitForTimeout(500);
  await page.goBack();
  await page.locator(content).first().waitFor({ state: 'detached' });
  await page.waitForTimeout(500);
  return time;
}

/** How long somebody looks at a screen before the first tap. */
const LOOK_MS = 2000;
const STARTS = 5;

/** The medians of a screen's first opening after the app's start, which brings its code, and of the later ones. */
export async function tapRows(page: Page, screen: string, open: () => Promise<number>): Promise<BenchRow[]> {
  const first: number[] = [];
  while (first.length < STARTS) {
    await page.reload();
    await page.waitForTimeout(LOOK_MS);
    first.push(await open());
  }
  const later: number[] = [];
  while (later.length < OPENINGS) later.push(await open());
  return Object.entries({ first, second: later }).map(([time, times]) => ({
    what: `From a tap to ${screen}, ${time} time, median`,
    figure: percentile(times, 0.5),
    aim: '150 ms',
  }));
}
