// For benches that need what the browser's tests have: a server in a process of its own, and devices with keys.
import { chromium, type Page } from '@playwright/test';
import { enter, steadyHand } from '../../../tests/app';
import { Server } from '../../../tests/server';
import { launchOptions } from '../../browser.mjs';
import { buildWeb } from '../../setup.mjs';

/** Another browser, signed in and past the arcade's first words. */
export type DeviceOf = (username: string) => Promise<Page>;

export async function onDevices<T>(
  work: (server: Server, deviceOf: DeviceOf) => Promise<T>,
  browserFlags: string[] = [],
): Promise<T> {
  if (!process.env.WEB_DIR) buildWeb();
  const server = new Server();
  const browser = await chromium.launch(launchOptions(...browserFlags));
  try {
    await server.start();
    return await work(server, async (username) => {
      const page = await browser.newPage({ baseURL: server.origin, viewport: { width: 390, height: 844 } });
      await steadyHand(page.context());
      await enter(page, server.origin, username, { messages: true });
      await page.addInitScript(() => {
        for (const seen of ['welcome.v1', 'gameIntro.v1.tictactoe', 'gameIntro.v1.game2048'])
          localStorage.setItem(`zemb.arcade.${seen}`, '1');
      });
      return page;
    });
  } finally {
    await browser.close();
    await server.close();
  }
}
