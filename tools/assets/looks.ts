// node --import tsx tools/assets/looks.ts FOLDER [part of an address] [WIDTHxHEIGHT]: pictures of every screen of the
// built app on the demo data, in light, dark and Arabic, four to a sheet.
import { mkdirSync } from 'node:fs';
import { chromium, type Page } from '@playwright/test';
import sharp, { type OverlayOptions } from 'sharp';
import { enter, goTo, type Visit } from '../../tests/app';
import { Server } from '../../tests/server';
import { launchOptions } from '../browser.mjs';

const [folder, wanted = '', size = '390x844'] = process.argv.slice(2);
const [width, height] = size.split('x').map(Number);

/** A look belongs to an account, so each is shown to somebody else. */
const LOOKS: Record<string, { username: string } & Visit> = {
  light: { username: 'layla_n', locale: 'en' },
  dark: { username: 'sami_waves', locale: 'en', dark: true },
  arabic: { username: 'maya_rose', locale: 'ar' },
};

const SCREENS =
  `/ /composer /checkin /inbox /messages /chat /friends /profile/me /profile/maya_rose /profile-card/maya_rose
/profile-section/maya_rose/friends /post /support /status /updates /discover /lists /leaderboard /wrapped
/title/show/250 /title/movie/102 /arcade /arcade/ranking /arcade/rewards /arcade/nearby /arcade/offline/baloot
/arcade/offline/whist /arcade/offline/dominoes /arcade/solo/sudoku /settings /settings/profile /settings/account /settings/privacy
/settings/appearance /settings/notifications /settings/preferences /settings/data /settings/about /settings/stickers
/settings/message-pin /settings/report /settings/team /settings/sticker-ideas /settings/announcements
/settings/roadmap /nowhere`.split(/\s+/);

/** Where an address needs an id, the first thing that the person has. */
const FIRST: Record<string, string> = { '/post': '/api/mobile/feed', '/chat': '/api/mobile/messages' };

async function addressOf(page: Page, screen: string) {
  if (!FIRST[screen]) return screen;
  const answer: object = await (await page.request.get(FIRST[screen])).json();
  return `${screen}/${Object.values(answer).find((value) => Array.isArray(value) && value.length)[0].id}`;
}

/** Waits until the page stands still, which a running game never does: pictures fade in and cards are dealt. */
async function settled(page: Page) {
  let seen = '';
  for (let round = 0; round < 6; round++) {
    await page.waitForTimeout(500);
    const now = await page.locator('#root').innerHTML();
    if (now === seen) return;
    seen = now;
  }
}

const server = new Server();
await server.start();
const browser = await chromium.launch(launchOptions());
try {
  mkdirSync(folder, { recursive: true });
  await server.demo();
  const show = async ([look, { username, ...visit }]: [string, (typeof LOOKS)[string]]) => {
    const page = await browser.newPage({
      baseURL: server.origin,
      viewport: { width, height },
      hasTouch: true,
    });
    await enter(page, server.origin, username, { ...visit, messages: true });
    await page.addInitScript(() => {
      for (const seen of [
        'welcome.v1',
        ...['baloot', 'whist', 'dominoes', 'sudoku'].map((game) => `gameIntro.v1.${game}`),
      ])
        localStorage.setItem(`zemb.arcade.${seen}`, '1');
    });
    await page.goto('/');
    const screens = SCREENS.filter((each) => each.includes(wanted));
    for (let start = 0; start < screens.length; start += 4) {
      const shots: OverlayOptions[] = [];
      for (const screen of screens.slice(start, start + 4)) {
        await goTo(page, await addressOf(page, screen));
        await settled(page);
        shots.push({ input: await page.screenshot(), left: shots.length * (width + 8), top: 0 });
      }
      await sharp({ create: { width: shots.length * (width + 8), height, channels: 3, background: '#888' } })
        .composite(shots)
        .png()
        .toFile(`${folder}/${look}-${String(start / 4 + 1).padStart(2, '0')}.png`);
    }
    await page.close();
  };
  await Promise.all(Object.entries(LOOKS).map(show));
} finally {
  await browser.close();
  await server.close();
}
