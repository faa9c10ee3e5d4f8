// For benches of a screen that moves by itself: the built app on the demo data, and the time between its frames.
import { chromium, type Page } from '@playwright/test';
import type { House } from '../../server/base/house';
import { DEMO_PASSWORD } from '../../server/demo/people';
import { seedDemo } from '../../server/demo/seed';
import { startServer } from '../../server/testing';
import { launchOptions } from '../browser.mjs';
import { buildWeb } from '../setup.mjs';
import { spread } from './percentile';

export interface Stage {
  house: House;
  /** A page in another browser, signed in as another demo person. */
  pageOf(username: string): Promise<Page>;
}

/** Does `work` on a phone-sized page, signed in as a demo person. */
export async function inBrowser<T>(
  username: string,
  work: (page: Page, stage: Stage) => Promise<T>,
): Promise<T> {
  if (!process.env.WEB_DIR) buildWeb();
  const server = await startServer({ webDir: process.env.WEB_DIR ?? 'dist/web' });
  const browser = await chromium.launch(launchOptions());
  try {
    await seedDemo(server.app.house);
    const origin = (await server.app.listen({ port: 0 })).replace('127.0.0.1', 'localhost');
    async function pageOf(username: string) {
      const page = await browser.newPage({
        baseURL: origin,
        viewport: { width: 390, height: 844 },
        deviceScaleFactor: 2,
      });
      const data = { username, password: DEMO_PASSWORD };
      await page.request.post('/api/auth/sign-in/username', { data, headers: { origin } });
      return page;
    }
    return await work(await pageOf(username), { house: server.app.house, pageOf });
  } finally {
    await browser.close();
    await server.stop();
  }
}

/** Watches the page's frames for some seconds, with the processor slowed so many times. */
export async function frameFigure(page: Page, seconds: number, slowed = 1): Promise<string> {
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setCPUThrottlingRate', { rate: slowed });
  const frames = await page.evaluate(async (length) => {
    const times = [await new Promise<number>(requestAnimationFrame)];
    while (times.at(-1)! - times[0] < length) times.push(await new Promise(requestAnimationFrame));
    return times.slice(1).map((time, index) => time - times[index]);
  }, seconds * 1000);
  await device.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return spread(frames);
}
