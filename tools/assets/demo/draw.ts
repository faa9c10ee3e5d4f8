/** Draws the pictures of the demo into `server/demo/pictures`: `node --import tsx tools/assets/demo/draw.ts`. */
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { launchOptions } from '../../browser.mjs';
import { PICTURES } from './pictures';

const folder = path.join(import.meta.dirname, '../../../server/demo/pictures');
/**
 * Arguments are beginnings of picture names: "posts/" draws only that folder. Without any,
 * everything is drawn.
 */
const wanted = process.argv.slice(2);

/** The browser draws the text and packs it small. */
async function pack(page: Page, source: string): Promise<Buffer> {
  await page.setContent(`<style>body{margin:0}svg{display:block}</style>${source}`);
  // A picture taken before the fonts are ready could show its text in a substitute.
  await page.evaluate(() => document.fonts.ready);
  // Leaves out the page's white ground, so pictures without a background of their own stay
  // transparent.
  const drawn = (await page.locator('svg').screenshot({ omitBackground: true })).toString('base64');
  // The screenshot goes back into the page as PNG, because the browser's canvas does the packing
  // into WebP.
  const data = await page.evaluate(async (png) => {
    const image = new Image();
    image.src = `data:image/png;base64,${png}`;
    await image.decode();
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [image.width, image.height];
    canvas.getContext('2d')?.drawImage(image, 0, 0);
    return canvas.toDataURL('image/webp', 0.82);
  }, drawn);
  // Drops the head of the data URL up to the comma; only the rest is base64.
  return Buffer.from(data.slice(data.indexOf(',') + 1), 'base64');
}

const browser = await chromium.launch(launchOptions());
const page = await browser.newPage({ viewport: { width: 1100, height: 1100 } });
for (const [name, source] of Object.entries(PICTURES)) {
  // Skipped before anything is written, so a partial run leaves the other files as they were.
  if (wanted.length > 0 && !wanted.some((start) => name.startsWith(start))) continue;
  const file = path.join(folder, `${name}.webp`);
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, await pack(page, source));
}
await browser.close();
