/*
 * Measures a long chat in the built app: opening it, scrolling back through it, and how soon a
 * text or a photo shows at the other side. One page reads throughout; the second, which sends,
 * joins only after the scrolling, so that it takes no time from those frames. Each delay is the
 * difference between a press and a frame, both read from the wall clock inside the pages. The
 * steps build on each other: the last opening leaves the chat on screen for the scrolling, and the
 * photos are counted in a chat that had none.
 */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { accountCode } from '@/core/account';
import type { House } from '../../../server/base/house';
import { longHeldDevice, withKeys } from '../../../server/messages/demo/keys';
import { writeConversation } from '../../../server/messages/demo/write';
import { frameFigure, inBrowser } from '../inBrowser';
import { percentile, spread } from '../percentile';
import type { BenchRow } from '../run';
import { tapRows, tapTime } from '../taps';

const MEMBERS = ['sami_waves', 'maya_rose'];
const MESSAGES = 5000;
const OPENINGS = 9;
const SENDS = 60;
const PHOTOS = 9;
/** Between choosing a photo and sending it, which nobody does faster. */
const GLANCE_MS = 1000;
const SCROLL_SECONDS = 8;
/** Points a frame: a brisk drag. */
const SCROLL_STEP = 25;

const lines = Array.from({ length: MESSAGES }, (_, place) => ({
  by: MEMBERS[Math.floor(place / 3) % 2],
  body: `Line ${place}. ${'About as long as people write. '.repeat(place % 4)}`,
}));

async function giveKeys(page: Page, { store }: House, username: string) {
  const { id } = await withKeys(store, username);
  const keyring = JSON.stringify(await longHeldDevice(store, username));
  // Runs before the app's own scripts at each later load, so it has to be set before the page goes
  // to the app.
  await page.addInitScript(
    ([key, value]) => localStorage.setItem(key, value),
    [`zemb.messages.keyring.${accountCode(id)}`, keyring],
  );
}

/** The time of the first frame with a message that holds the text. */
const shownAt = (page: Page, text: string) =>
  page.evaluate(async (sought) => {
    for (;;) {
      await new Promise(requestAnimationFrame);
      for (const row of document.querySelectorAll('[role=article]')) {
        // A row can be in the document while still transparent or hidden; it counts only once
        // neither holds.
        if (
          row.textContent?.includes(sought) &&
          row.checkVisibility({ opacityProperty: true, visibilityProperty: true })
        )
          return Date.now();
      }
    }
  }, text);

const pressedAt = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).evaluate((button: HTMLElement) => {
    // Read in the page and just before the click, so that neither the driver's round trip nor the
    // wait for the button counts. The wall clock serves here because performance.now() starts at a
    // different moment in each page.
    const now = Date.now();
    button.click();
    return now;
  });

/** From the tap in the list, each time in a newly started app. */
async function openingTimes(page: Page): Promise<number[]> {
  const times: number[] = [];
  while (times.length < OPENINGS) {
    await page.goto('/messages');
    await page.getByText(`Line ${MESSAGES - 1}.`).waitFor();
    // The watch starts before the press and is awaited after it; started later, it could miss the
    // first frame.
    const shown = shownAt(page, `Line ${MESSAGES - 1}.`);
    const pressed = await pressedAt(page, /Line 4999/);
    times.push((await shown) - pressed);
  }
  return times;
}

async function deliveryTimes(sender: Page, reader: Page): Promise<number[]> {
  const times: number[] = [];
  while (times.length < SENDS) {
    // The number keeps the watch from finding a message sent earlier.
    const text = `Sent ${times.length}.`;
    await sender.getByRole('textbox').fill(text);
    const shown = shownAt(reader, text);
    const pressed = await pressedAt(sender, 'Send');
    times.push((await shown) - pressed);
    await sender.waitForTimeout(200);
  }
  return times;
}

/** A camera's photo of 5 MB: the grain makes it as large as real ones are. */
const cameraPhoto = () =>
  sharp({
    create: {
      width: 4000,
      height: 3000,
      channels: 3,
      background: 'grey',
      noise: { type: 'gaussian', mean: 128, sigma: 12 },
    },
  })
    .jpeg({ quality: 93 })
    .toBuffer();

/** The time of the first frame with so many photos, each of them drawn. */
const photosShownAt = (page: Page, count: number) =>
  page.evaluate(async (count) => {
    for (;;) {
      await new Promise(requestAnimationFrame);
      const photos = [...document.querySelectorAll<HTMLImageElement>('[aria-label="View photo"] img')];
      // A photo that failed to load is complete too, but has no natural width.
      if (photos.length >= count && photos.every((photo) => photo.complete && photo.naturalWidth > 0))
        return Date.now();
    }
  }, count);

/** "Send" is tapped as soon as the strip shows the photo. */
async function photoTimes(sender: Page, reader: Page): Promise<number[]> {
  const buffer = await cameraPhoto();
  const times: number[] = [];
  while (times.length < PHOTOS) {
    // Listening starts before the clicks, as the chooser's event would otherwise be missed.
    const choosing = sender.waitForEvent('filechooser');
    await sender.getByRole('button', { name: 'Attach' }).click();
    await sender.getByRole('menuitem', { name: 'Photo' }).click();
    await (await choosing).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
    await sender.getByRole('button', { name: 'Remove photo' }).waitFor();
    await sender.waitForTimeout(GLANCE_MS);
    // Earlier photos stay in the chat, so the third round, with two times noted, waits for three.
    const shown = photosShownAt(reader, times.length + 1);
    const pressed = await pressedAt(sender, 'Send');
    times.push((await shown) - pressed);
    await sender.getByRole('button', { name: 'Remove photo' }).waitFor({ state: 'detached' });
  }
  return times;
}

/** Scrolls back a step a frame, and counts the frames in which the row in the middle jumps, or falls short. */
const scrollBack = (page: Page) =>
  page.evaluate(
    async ([length, step]) => {
      let list = document.querySelector('[role=article]')!;
      // Climbs from a message to the nearest element around it that scrolls.
      while (!/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement!;
      let jumps = 0;
      let halts = 0;
      let reached = '';
      for (const end = Date.now() + length; Date.now() < end; ) {
        const row = [...list.querySelectorAll('[role=article]')].find(
          (each) => Math.abs(each.getBoundingClientRect().top - innerHeight / 2) < 100,
        );
        const before = row?.getBoundingClientRect().top ?? 0;
        // Near the top less than a step is left: with scrollTop at 10 the row is expected to move
        // 10, which then counts as a halt.
        const moved = Math.min(step, list.scrollTop);
        list.scrollTop -= moved;
        // Between frames, as a finger's moves come, and where the page is as it was painted.
        await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
        const went = (row?.getBoundingClientRect().top ?? Number.NaN) - before;
        // Two points of tolerance either way. With a full step of 25, a row that went 23 to 27 is
        // fine, 22 is a halt, and 28 or -3 is a jump. Without a row near the middle the difference
        // is NaN, which fails both comparisons and counts as a jump.
        if (!(went >= -2 && went <= moved + 2)) jumps += 1;
        else if (went < step - 2) halts += 1;
        reached = row?.textContent ?? reached;
      }
      return { jumps, halts, line: Number(/\d+/.exec(reached)) };
    },
    [SCROLL_SECONDS * 1000, SCROLL_STEP],
  );

export default function measure(): Promise<BenchRow[]> {
  return inBrowser(MEMBERS[0], async (reader, { house, pageOf }) => {
    const id = await house.store.transaction(() => writeConversation(house, { members: MEMBERS, lines }));
    await giveKeys(reader, house, MEMBERS[0]);
    await reader.goto('/messages');
    const listed = reader.getByRole('button', { name: /Line 4999/ });
    const again = await tapRows(reader, 'a chat', () => tapTime(reader, listed, '[role=article]'));
    const opening = await openingTimes(reader);
    // Both last SCROLL_SECONDS and run together, so the frames measured are those of the
    // scrolling.
    const [frames, { jumps, halts, line }] = await Promise.all([
      frameFigure(reader, SCROLL_SECONDS),
      scrollBack(reader),
    ]);

    const sender = await pageOf(MEMBERS[1]);
    await giveKeys(sender, house, MEMBERS[1]);
    // Loading the chat anew also brings the reader back from the old messages to the newest, where
    // those sent next appear.
    for (const page of [reader, sender]) {
      await page.goto(`/chat/${id}`, { waitUntil: 'networkidle' });
    }
    const delivery = await deliveryTimes(sender, reader);
    const photos = await photoTimes(sender, reader);
    return [
      ...again,
      {
        what: 'A chat of 5,000 messages, from the tap to its newest page',
        figure: `p50 ${percentile(opening, 0.5)}, slowest ${Math.max(...opening)} ms`,
        aim: '100 ms',
      },
      {
        what: `Scrolling back through ${MESSAGES - line} of them`,
        figure: `frames ${frames}, ${jumps} jumps, ${halts} halts`,
        aim: 'p95 17 ms, place kept',
      },
      {
        what: 'From sending a text to its showing at the other side',
        figure: spread(delivery),
        aim: 'p95 100 ms',
      },
      {
        what: 'The same for a photo of 5 MB, chosen a second before',
        figure: spread(photos),
        aim: 'p50 1000 ms',
      },
    ];
  });
}
