// The app goes on whatever has become of the browser's storage, and of the scripts that a page has not fetched yet.
import { MARK } from '@/platform/storage/fileStore';
import { button, comeBack, expect, goTo, keptFiles, type Page, rest, test } from '../app';
import type { Server } from '../server';
import { caption, compose, demoPhoto, pickFiles } from '../sharing/composer';
import { SCREENS } from './screens';

/** For a browser that finds no room for a file, and takes back what was to be written. */
function noRoomForFiles() {
  const { put } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.put = function (...what) {
    const writing = put.apply(this, what);
    this.transaction.abort();
    Object.assign(window, { refusedFiles: true });
    return writing;
  };
}

/** The text of all files that the browser keeps. */
const keptTexts = (page: Page) =>
  page.evaluate(async () => {
    const files = await new Promise<Blob[]>((resolve) => {
      const opening = indexedDB.open('zemb-files', 1);
      opening.onsuccess = () => {
        const reading = opening.result.transaction('files').objectStore('files').getAll();
        reading.onsuccess = () => resolve(reading.result);
      };
    });
    return (await Promise.all(files.map((file) => new Blob([file]).text()))).join();
  });

/** No room is left, neither for small values nor for files. */
async function fill(page: Page) {
  await page.addInitScript(noRoomForFiles);
  await page.evaluate(() => {
    for (let size = 2 ** 22; size >= 1; ) {
      try {
        localStorage[`filling-${localStorage.length}`] = 'x'.repeat(size);
      } catch {
        size = Math.floor(size / 2);
      }
    }
  });
}

/** As a browser does that is set to keep nothing. */
const block = (page: Page) =>
  page.addInitScript(() => {
    for (const name of ['localStorage', 'sessionStorage', 'indexedDB']) {
      const get = () => {
        throw new DOMException('Access is denied.', 'SecurityError');
      };
      Object.defineProperty(window, name, { get });
    }
  });

/** Every record that the app has kept makes no sense any more, each in another way. */
async function damage(page: Page) {
  await visit(page, ['/arcade', '/settings/appearance', '/messages', '/composer']);
  await page.evaluate(() => {
    const damaged = ['{"', 'null', '[]', '7', '{}', '"x"', '[null]', ''];
    for (const [place, key] of Object.keys(localStorage).entries()) {
      const isRecord = key.startsWith('zemb.') && !/shell-tour|messages.setup/.test(key);
      if (isRecord) localStorage[key] = damaged[place % damaged.length];
    }
  });
}

/** Opens one screen after another. One that throws logs an error, and so fails its test. */
async function visit(page: Page, addresses: string[]) {
  const app = page.locator('#root');
  for (const address of addresses) {
    const before = await app.innerText();
    await goTo(page, address);
    await expect(app, address).not.toHaveText(before, { useInnerText: true });
    await expect(app, address).toContainText(/\p{L}{2}/u, { useInnerText: true });
  }
}

for (const [name, harm] of Object.entries({ full: fill, blocked: block, damaged: damage })) {
  test(`every screen opens when the storage is ${name}`, async ({ server, openAs, page }) => {
    await server.demo();
    await openAs('layla_n', '/', { messages: true });
    await expect(page.getByRole('tab', { name: 'Inbox' })).toBeVisible();
    await harm(page);
    for (const area of Object.values(SCREENS)) {
      // The screens below the open one stay in the page, and make it slow by and by.
      await page.goto('/friends');
      await visit(page, area);
    }
  });
}

test('a photo draft stays as it was when there is no more room for its changes', async ({
  server,
  openAs,
  page,
}) => {
  await server.people({ username: 'noura' });
  await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('coffee'));
  await caption(page).fill('Before');
  await expect.poll(() => keptTexts(page)).toContain('Before');
  await page.evaluate(noRoomForFiles);
  await caption(page).fill('After');
  await page.waitForFunction('window.refusedFiles');
  await page.reload();
  await expect(caption(page)).toHaveValue('Before');
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();
});

/** As a private window of Safari: it passes over each `Blob` that it is to keep, and says that all was written. */
function keepNoBlobs() {
  const { put } = IDBObjectStore.prototype;
  IDBObjectStore.prototype.put = function (value, key) {
    return value instanceof Blob ? ({ error: new DOMException() } as IDBRequest) : put.call(this, value, key);
  };
}

/** As an iPhone may do to a page behind another app: its connection has ended, and nothing tells it. */
const endConnection = (page: Page) =>
  page.evaluate(() => {
    const { transaction } = IDBDatabase.prototype;
    IDBDatabase.prototype.transaction = function (...what) {
      IDBDatabase.prototype.transaction = transaction;
      this.close();
      return this.transaction(...what);
    };
  });

test('a photo draft outlasts a reload where the browser keeps no `Blob` and ends its connection', async ({
  server,
  openAs,
  page,
}) => {
  await server.people({ username: 'noura' });
  await page.addInitScript(keepNoBlobs);
  await openAs('noura');
  await compose(page, 'Photo');
  await pickFiles(page, demoPhoto('coffee'));
  await endConnection(page);
  await caption(page).fill('Tea for one');
  await comeBack(page);
  await expect.poll(() => keptTexts(page)).toContain('Tea for one');
  await page.reload();
  await expect(caption(page)).toHaveValue('Tea for one');
  await expect(button(page, 'Photo options, 1 photos')).toBeVisible();

  // An older version listed no more what had been removed, but could leave it lying there.
  await page.addInitScript((index) => {
    for (const key of Object.keys(localStorage))
      if (key.startsWith(index) || key === 'zemb-files-cleared') localStorage.removeItem(key);
  }, MARK);
  await page.reload();
  await expect.poll(() => keptTexts(page)).not.toContain('Tea for one');
  await expect(caption(page)).toHaveValue('');
});

/** The page would try again by itself every few seconds, and nobody could tell what a button does. */
const onlyWhenAsked = (page: Page) =>
  page.evaluate(() => {
    const { setTimeout } = window;
    const soon = (work: () => void, wait = 0) => (wait < 3000 ? setTimeout(work, wait) : 0);
    Object.assign(window, { setTimeout: soon });
  });

/** From here on the server has the open page's scripts no more. Gives how many were asked for in vain. */
async function updateTwice(page: Page, server: Server) {
  let isRenewed = false;
  let missing = 0;
  page.on('request', (request) => {
    isRenewed ||= request.isNavigationRequest();
  });
  await page.route('**/_expo/**', (call) => {
    if (isRenewed) return call.fallback();
    missing += 1;
    return call.fulfill({ status: 404 });
  });
  await page.route(`${server.origin}/`, (call) => call.fulfill({ body: '<script src="/later-newer.js">' }));
  return () => missing;
}

/** As if another tab had a post in the making. */
const beginElsewhere = (page: Page, userId: string) =>
  page.evaluate((userId) => {
    const draft = `zemb-file:/documents/zemb-offline/${userId}/thought-draft/draft.json`;
    localStorage.setItem(`zemb-file-index:${draft}`, '1');
  }, userId);

test('a screen that could not be fetched opens as soon as it can be', async ({
  server,
  openAs,
  page,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource', "Unexpected token '<'");
  const { noura } = await server.people({ username: 'noura' });
  await openAs('noura');
  await expect(page.getByRole('tab', { name: 'Inbox' })).toBeVisible();
  await page.evaluate(() => Object.assign(window, { isSame: true }));
  const retry = page.getByRole('button', { name: 'Try again' });

  await page.context().setOffline(true);
  await page.getByRole('tab', { name: 'Vozez Izir' }).click();
  await expect(retry).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByText('Nothing in progress.')).toBeVisible();

  await page.context().setOffline(true);
  await goTo(page, '/discover');
  await expect(retry).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.getByRole('heading', { name: 'Discover' })).toBeVisible();

  const network = /\/$|_expo/;
  await page.route(network, (call) => call.fulfill({ contentType: 'text/html', body: '<p>Our café</p>' }));
  await onlyWhenAsked(page);
  await goTo(page, '/friends');
  await expect(retry).toBeVisible();
  await page.unroute(network);
  await retry.click();
  await expect(page.getByRole('heading', { name: 'Friends' })).toBeVisible();
  expect(await page.evaluate('isSame')).toBe(true);

  const missing = await updateTwice(page, server);
  // What a return sends by itself takes the page from nobody.
  await beginElsewhere(page, noura);
  await comeBack(page);
  await expect.poll(missing).toBeGreaterThan(0);
  await rest(page);
  await expect.poll(missing).toBeGreaterThan(5);
  expect(await page.evaluate('isSame')).toBe(true);
  await goTo(page, '/support');
  await expect(page.getByRole('heading', { name: 'Support' })).toBeVisible();
  expect(await page.evaluate('typeof isSame')).toBe('undefined');
});

test('a page that is two updates old is renewed to share a score', async ({
  server,
  openAs,
  page,
  expectedErrors,
}) => {
  expectedErrors.push('Failed to load resource');
  await server.people({ username: 'noura' });
  await openAs('noura', '/arcade/solo/game2048');
  await page.getByRole('button', { name: "Got it, let's play" }).click();
  const share = page.getByRole('button', { name: 'Share this score' });
  const score = () =>
    expect(async () => {
      // With fewer directions a board can stand still before its first point.
      for (const way of ['Left', 'Down', 'Right', 'Up']) await page.keyboard.press(`Arrow${way}`);
      await expect(share).toBeVisible({ timeout: 100 });
    }).toPass();
  await score();

  await updateTwice(page, server);
  const renewed = page.waitForEvent('load');
  await share.click();
  await renewed;
  await score();
  const picture = page.waitForEvent('download');
  await share.click();
  await picture;
});

test('files are kept again after somebody has cleared them under the open page', async ({
  server,
  openAs,
  page,
}) => {
  await server.people({ username: 'noura' });
  await openAs('noura');
  const keptFeed = () =>
    page.evaluate(() => Object.keys(localStorage).filter((key) => key.endsWith('/cache/feed.json')).length);
  await expect.poll(keptFeed).toBe(1);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Storage.clearDataForOrigin', {
    origin: server.origin,
    storageTypes: 'indexeddb,local_storage',
  });
  await expect.poll(keptFeed).toBe(0);
  await goTo(page, '/composer?kind=thought');
  await page.getByRole('textbox').first().fill('Written later');
  await expect
    .poll(async () => (await keptFiles(page)).some((file) => file.endsWith('draft.json')))
    .toBe(true);
  await page.reload();
  await expect(page.getByRole('textbox').first()).toHaveValue('Written later');
});
