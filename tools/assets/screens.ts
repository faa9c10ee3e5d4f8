// npm run screens: the picture at the top of the README, taken from the built app on the demo data.
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { DEMO_PIN } from '../../server/messages/demo/keys';
import { inBrowser } from '../bench/inBrowser';

const [WIDTH, HEIGHT, GAP] = [390, 844, 24];
/**
 * Playwright refuses to click when several buttons match, hence `first()`.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click();

/**
 * All steps run in this order on one page, so what one leaves in storage is there for the next.
 * Each opens its own address first and ends on the view to be photographed.
 */
const SCREENS: ((page: Page) => Promise<unknown>)[] = [
  (page) => page.goto('/'),
  async (page) => {
    await page.goto('/messages');
    await page.getByLabel('Message PIN').fill(DEMO_PIN);
    await press(page, 'Unlock history');
    // `exact` keeps out longer texts that merely contain the name.
    await page.getByText('Sami', { exact: true }).first().click();
  },
  async (page) => {
    await page.goto('/');
    await page.getByRole('tab', { name: 'Vozez Izir' }).click();
  },
  async (page) => {
    await page.goto('/arcade');
    await press(page, 'Skip');
  },
  async (page) => {
    await page.goto('/arcade/offline/baloot');
    await press(page, "Got it, let's play");
  },
];

/**
 * An opaque rounded shape as a mask: `dest-in` keeps the screenshot only where this is opaque,
 * which cuts the corners off.
 */
const corners = Buffer.from(`<svg><rect width="${WIDTH}" height="${HEIGHT}" rx="28"/></svg>`);

const shots = await inBrowser('layla_n', async (page) => {
  // An init script runs before the page's own scripts on each load, so the flag is there when the
  // app first looks.
  await page.addInitScript(() => localStorage.setItem('zemb.shell-tour.seen', '1'));
  const taken: Buffer[] = [];
  for (const show of SCREENS) {
    await show(page);
    // Pictures fade in and cards are dealt.
    await page.waitForTimeout(3000);
    const shot = sharp(await page.screenshot()).resize(WIDTH, HEIGHT);
    taken.push(
      await shot
        .composite([{ input: corners, blend: 'dest-in' }])
        .png()
        .toBuffer(),
    );
  }
  return taken;
});

/**
 * Each shot takes 390 + 24 pixels and the last needs no gap: five make 5 × 414 − 24 = 2046.
 */
const width = shots.length * (WIDTH + GAP) - GAP;
// The fourth channel keeps the gaps and the cut corners transparent.
await sharp({ create: { width, height: HEIGHT, channels: 4, background: '#0000' } })
  .composite(shots.map((input, index) => ({ input, left: index * (WIDTH + GAP), top: 0 })))
  .webp({ quality: 85 })
  .toFile('docs/screens.webp');
