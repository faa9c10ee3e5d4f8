// For benches of a board: a table on this phone, and how soon a tap shows.
import type { Locator, Page } from '@playwright/test';
import { percentile } from '../percentile';

const MOVES = 9;

export const enabled = (page: Page, name: RegExp) => page.getByRole('button', { name, disabled: false });

export async function sitDown(page: Page, address: string) {
  await page.goto(`/arcade/offline/${address}`);
  await page.getByRole('button', { name: "Got it, let's play" }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

/** The median from a tap to the end of the frame that shows it, with the processor slowed 4×. */
export async function tapFigure(
  page: Page,
  next: (move: number) => Locator | Promise<Locator>,
  /** Where the target can be reached, when others cover its middle. */
  position?: { x: number; y: number },
): Promise<string> {
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  const times: number[] = [];
  while (times.length < MOVES) {
    const target = await next(times.length);
    await target.click({ trial: true, position });
    const time = await target.evaluate(async (element: HTMLElement) => {
      const start = performance.now();
      element.click();
      // A message that is sent in a frame arrives once the frame is drawn, and before the bot's timer.
      const { port1, port2 } = new MessageChannel();
      requestAnimationFrame(() => port2.postMessage(0));
      await new Promise((drawn) => Object.assign(port1, { onmessage: drawn }));
      return performance.now() - start;
    });
    times.push(time);
  }
  await device.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return percentile(times, 0.5);
}
