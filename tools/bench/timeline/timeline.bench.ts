/*
 * Measures the timeline in a real browser: time to the first row, size of the first download,
 * whether the reader's place holds while posts arrive, and frame times while scrolling. One
 * browser context with a profile on disk carries the session and the caches through all steps, so
 * signing in has to come first. The helpers return plain figures, and the exported function sets
 * them beside their aims. The app and an empty page are opened in turn, to tell the app's cost
 * from the machine's.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Page } from '@playwright/test';
import { sql } from '../../../server/base/sql';
import { DEMO_PASSWORD, seedPeople } from '../../../server/demo/people';
import { startServer, type TestServer } from '../../../server/testing';
import { seedPosts } from '../../../server/timeline/demo';
import { DEMO_POSTS } from '../../../server/timeline/demoPosts';
import { addPost } from '../../../server/timeline/posts';
import { launchOptions } from '../../browser.mjs';
import { buildEmptyPage, buildWeb } from '../../setup.mjs';
import { quantile, spread } from '../percentile';

/**
 * How many posts have to arrive by scrolling. The seeded list is 15 % longer, 2,300 posts.
 */
const POSTS = 2_000;
const READER = 'layla_n';
/**
 * An odd number, so the median has one middle opening.
 */
const OPENINGS = 11;
/**
 * Pixels a second: ten seconds of it pass about 20,000 px.
 */
const SPEED = 2_000;
const SCROLL_SECONDS = 10;
/**
 * Used by Playwright and by querySelector inside the page, so it has to stay plain CSS.
 */
const ROW = '[role=article], article';

/** Every kind of demo post again and again, one each half hour. The pinned one brings emoji to the first screen. */
const written = Array.from({ length: Math.ceil(POSTS * 1.15) }, (_, index) => ({
  ...DEMO_POSTS[index % DEMO_POSTS.length],
  ago: 1 + index / 2,
}));

/**
 * Leaves the session in the context, where pages opened later find it. The row at the end shows
 * that the timeline was reached.
 */
async function signIn(page: Page) {
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill(READER);
  // Without "exact", any label that merely contains the word would match too.
  await page.getByLabel('Password', { exact: true }).fill(DEMO_PASSWORD);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.getByRole('button', { name: 'Skip tour' }).click();
  await page.locator(ROW).first().waitFor();
}

/** What a browser that has nothing of the app yet fetches of the build until the timeline stands. */
async function firstDownload(context: BrowserContext, origin: string) {
  const page = await context.newPage();
  // The next screens are fetched when the page has nothing else to do.
  await page.addInitScript('window.requestIdleCallback = () => 0');
  const network = await context.newCDPSession(page);
  // Has to be on before the navigation, or the first requests would go uncounted.
  await network.send('Network.enable');
  // Signing in has already loaded the app in this context, and files from the cache would count as
  // next to nothing.
  await network.send('Network.setCacheDisabled', { cacheDisabled: true });
  // The event that tells the size knows only the request's id, so the path is kept from the event
  // before it.
  const paths = new Map<string, string>();
  const sizes = { scripts: 0, all: 0 };
  network.on('Network.requestWillBeSent', ({ requestId, request }) => {
    paths.set(requestId, new URL(request.url).pathname);
  });
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const path = paths.get(requestId) ?? '';
    // Data and media are no part of the build: /api/… is left out, /main.js counts.
    if (/^\/(api|uploads|stickers|t)\//.test(path)) return;
    sizes.all += encodedDataLength;
    // A path that ends in a slash is the page itself and counts with the scripts; a style sheet
    // counts only in the whole.
    if (/(\.js|\/)$/.test(path)) sizes.scripts += encodedDataLength;
  });
  await page.goto(origin);
  await page.locator(ROW).first().waitFor();
  // The first row may stand while files are still on their way.
  await page.waitForLoadState('networkidle');
  await page.close();
  return sizes;
}

/** From the start of the navigation until the frame after the first row came into the page. */
async function openingTime(context: BrowserContext, origin: string): Promise<number> {
  const page = await context.newPage();
  const device = await context.newCDPSession(page);
  await device.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  // The function runs inside the page and cannot see ROW, so the selector is handed over as an
  // argument.
  await page.addInitScript((row) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(row)) return;
      watch.disconnect();
      // The frame callback runs before the frame is painted and the timeout after it, so the
      // figure includes the drawing. performance.now() counts from the start of the navigation.
      requestAnimationFrame(() => setTimeout(() => console.debug(performance.now())));
    });
    watch.observe(document, { childList: true, subtree: true });
  }, ROW);
  // Asking the page would cost it a tenth of a second, so it tells by itself.
  const told = page.waitForEvent('console', (message) => message.type() === 'debug');
  // Returns once the page begins to arrive; the end is told by the page itself.
  await page.goto(origin, { waitUntil: 'commit' });
  const time = Number((await told).text());
  await page.waitForTimeout(300);
  await page.close();
  return time;
}

/** In turn, so that the app and the empty page meet the same machine. */
async function firstRow(context: BrowserContext, origin: string) {
  // The empty page has to show something that matches ROW as well, or openingTime would wait until
  // it times out.
  const server = await startServer({ webDir: buildEmptyPage() });
  const empty = (await server.app.listen({ port: 0 })).replace('127.0.0.1', 'localhost');
  const times: Record<'app' | 'empty', number[]> = { app: [], empty: [] };
  for (let opening = 0; opening < OPENINGS; opening++) {
    times.app.push(await openingTime(context, origin));
    times.empty.push(await openingTime(context, empty));
  }
  await server.stop();
  return { app: quantile(times.app, 0.5), empty: quantile(times.empty, 0.5) };
}

/** The element that scrolls the rows. */
const scrollerOf = (page: Page) =>
  page.evaluateHandle((row) => {
    let element = document.querySelector(row)?.parentElement;
    // Climbs past parents that do not scroll. If none does, the result is null despite its type,
    // and the calls on it fail.
    while (element && !/auto|scroll/.test(getComputedStyle(element).overflowY))
      element = element.parentElement;
    return element as HTMLElement;
  }, ROW);

async function scrolling(page: Page) {
  const scroller = await scrollerOf(page);
  // Counts posts in the feed's answers and not rows, as only a few rows are in the page at once.
  // Answers from before the listener was set are not counted.
  let loaded = 0;
  page.on('response', async (answer) => {
    if (answer.url().includes('/api/mobile/feed')) loaded += (await answer.json()).posts.length;
  });
  // Going to the end makes the list ask for more. Each round waits up to ten seconds for an
  // answer, and throws if none brings posts, so it cannot turn forever.
  while (loaded < POSTS) {
    const before = loaded;
    await scroller.evaluate((list) => list.scrollTo(0, list.scrollHeight));
    const deadline = Date.now() + 10_000;
    while (loaded === before && Date.now() < deadline) await page.waitForTimeout(20);
    if (loaded === before) throw new Error(`The timeline stopped at ${loaded} posts.`);
  }
  // Starting from the middle leaves room below; at the end of the list, scrolling would move
  // nothing.
  await scroller.evaluate((list) => list.scrollTo(0, list.scrollHeight / 2));
  await page.waitForTimeout(1000);
  return scroller.evaluate(
    (list, { speed, seconds, row }) =>
      new Promise<{ frames: number[]; rows: number }>((resolve) => {
        const frames: number[] = [];
        let rows = 0;
        // Undefined in the first frame, which has no earlier one to be measured from.
        let last: number | undefined;
        const step = (now: number) => {
          if (last !== undefined) {
            frames.push(now - last);
            // The step follows the time passed: 16 ms move 32 px, a late frame of 50 ms moves 100
            // px, so the speed holds even when frames are dropped.
            list.scrollBy(0, (speed * (now - last)) / 1000);
            rows = Math.max(rows, document.querySelectorAll(row).length);
          }
          last = now;
          if (frames.reduce((sum, frame) => sum + frame, 0) < seconds * 1000) requestAnimationFrame(step);
          else resolve({ frames, rows });
        };
        requestAnimationFrame(step);
      }),
    { speed: SPEED, seconds: SCROLL_SECONDS, row: ROW },
  );
}

/** How far the row under the reader's eyes moves while posts arrive in front, ten at a time. */
async function readersPlace(page: Page, server: TestServer, authorId: string) {
  // Wheel turns go to whatever lies under the pointer, so it has to be over the list.
  await page.mouse.move(200, 500);
  for (let turn = 0; turn < 10; turn++) {
    await page.mouse.wheel(0, 300);
    await page.waitForTimeout(100);
  }
  await page.waitForTimeout(1000);
  // Holds the element itself and not its position among the rows, so the same row is followed when
  // others come in before it.
  const place = await page.evaluateHandle(
    (row) => [...document.querySelectorAll(row)].find((each) => each.getBoundingClientRect().top > 100),
    ROW,
  );
  // Without a row this is NaN, which Math.max keeps to the end, so the result cannot pass for 0
  // px. A row taken out of the page measures 0 and so counts as moved.
  const top = () => place.evaluate((row) => row?.getBoundingClientRect().top ?? Number.NaN);
  const before = await top();
  // The farthest distance at any look, up or down, so a jump that is put right again still shows.
  let moved = 0;
  for (let round = 0; round < 3; round++) {
    for (let post = 0; post < 10; post++) {
      await addPost(server.app.house.store, { authorId, kind: 'post', body: `News ${round} ${post}` });
    }
    // Listens before the taps, as the answer might otherwise come before anyone waits for it.
    const answered = page.waitForResponse((answer) => answer.url().includes('/api/mobile/feed'));
    await page.getByRole('button', { name: 'Create a post' }).click();
    await page.getByRole('button', { name: /^(Sleep|Wake up)$/ }).click();
    await answered;
    // Looks for about a second after the answer, while the new rows are being drawn.
    for (let look = 0; look < 20; look++) {
      moved = Math.max(moved, Math.abs((await top()) - before));
      await page.waitForTimeout(50);
    }
  }
  return moved;
}

export default async function measure() {
  // With WEB_DIR set, the build found there is measured and none is made.
  if (!process.env.WEB_DIR) buildWeb();
  const webDir = process.env.WEB_DIR ?? 'dist/web';
  const server = await startServer({ webDir });
  await seedPosts(server.app.house, await seedPeople(server.app.house), written);
  // All pages of the app have to use this one origin, since the session and the caches belong to
  // it.
  const origin = (await server.app.listen({ port: 0 })).replace('127.0.0.1', 'localhost');
  // A private window would compile the app anew each time; a reader's browser keeps what it has compiled.
  const profile = mkdtempSync(join(tmpdir(), 'zemb-browser-'));
  const context = await chromium.launchPersistentContext(profile, {
    ...launchOptions(),
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
  });
  // The script loader marks functions with a name that pages do not know.
  await context.addInitScript('globalThis.__name = (named) => named');

  const page = await context.newPage();
  await page.goto(origin);
  await signIn(page);
  await page.close();
  const download = await firstDownload(context, origin);
  const opened = await firstRow(context, origin);

  const reading = await context.newPage();
  await reading.goto(origin);
  await reading.locator(ROW).first().waitFor();
  const friend = await server.app.house.store.get<{ id: string }>(
    sql`SELECT id FROM user WHERE username = 'maya_rose'`,
  );
  const moved = await readersPlace(reading, server, friend!.id);
  // The step before left the page scrolled and with posts added, so scrolling starts from a fresh
  // load.
  await reading.reload();
  await reading.locator(ROW).first().waitFor();
  const { frames, rows } = await scrolling(reading);
  // The browser has to be closed before its profile is deleted, as it keeps files there in use.
  await context.close();
  rmSync(profile, { recursive: true, force: true });
  await server.stop();

  const kb = (bytes: number) => `${Math.round(bytes / 1000)} kB`;
  return [
    {
      what: `First timeline row after opening, signed in, cached feed, CPU slowed 4×, median of ${OPENINGS}`,
      figure: `${(opened.app / 1000).toFixed(2)} s`,
      aim: '1.2 s',
    },
    {
      what: 'The same beside an empty page of the same framework, opened in turn',
      figure: `${(opened.app / opened.empty).toFixed(2)} times, the empty page takes ${(opened.empty / 1000).toFixed(2)} s`,
      aim: 'at most 1.5 times',
    },
    {
      what: `Timeline of ${POSTS} mixed posts at ${SPEED} px/s: frame, over ${SCROLL_SECONDS} s`,
      figure: spread(frames),
      aim: 'p95 17 ms',
    },
    { what: 'The same: rows in the page at any time', figure: `${rows}`, aim: 'at most 22' },
    {
      what: "The reader's place while 30 posts arrive in front, ten at a time",
      figure: `moved ${moved.toFixed(1)} px`,
      aim: '0 px',
    },
    {
      what: 'First download of the web build, compressed, until the timeline stands',
      figure: `${kb(download.all)}, scripts ${kb(download.scripts)}`,
      aim: '600 kB',
    },
  ];
}
