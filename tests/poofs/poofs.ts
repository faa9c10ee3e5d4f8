// Poofs as a person makes and opens them, for their tests and their bench.

import { expect, type Locator, type Page } from '@playwright/test';
import { button } from '../app';

type Spot = readonly [x: number, y: number];

/** Real touches. Each call says where all fingers are; `lift` takes them off. */
export async function fingersOn(page: Page) {
  const device = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', spots: Spot[]) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints: spots.map(([x, y], id) => ({ x, y, id })) });
  const fingers = {
    press: (...spots: Spot[]) => send('touchStart', spots),
    move: (...spots: Spot[]) => send('touchMove', spots),
    lift: () => send('touchEnd', []),
    async drag(from: Spot, to: Spot) {
      await fingers.press(from);
      await fingers.move([(from[0] + to[0]) / 2, (from[1] + to[1]) / 2]);
      await fingers.move(to);
      await fingers.lift();
    },
  };
  return fingers;
}

/** Holds the create button until that has opened what it should. */
export const holdCreate = (page: Page, opened: Locator) =>
  expect(async () => {
    // A hold does nothing until the app has heard that this person may post, and to a busy page it may seem a tap.
    await page.keyboard.press('Escape');
    await button(page, 'Create a post').click({ delay: 600, timeout: 3000 });
    await expect(opened).toBeVisible({ timeout: 3000 });
  }).toPass();

/** On a device that has not seen the intro yet. */
export async function openCamera(page: Page) {
  const intro = button(page, /^(Got it|فهمت)$/);
  await holdCreate(page, intro);
  await intro.click();
}

export async function takePhoto(page: Page) {
  await button(page, /^(Take photo|التقط صورة)$/).click();
  await expect(button(page, /Poof it|أرسل بوف/)).toBeEnabled();
}
