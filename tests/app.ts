// What every browser test stands on: the real server on an empty store, one for each worker.
import { randomUUID } from 'node:crypto';
import {
  type BrowserContext,
  test as base,
  expect,
  type Locator,
  type Page,
  type Request,
  type Route,
} from '@playwright/test';
import { accountCode } from '@/core/account';
import { NEWS_PATH } from '@/core/news/frames';
import { wait } from '@/core/time/wait';
import { accountKey } from '@/design/appearanceStore';
import type { NotificationPage, NotificationType } from '@/inbox/notification';
import { Devices } from './devices';
import { PASSWORD, Server } from './server';

export { expect, type Page } from '@playwright/test';
export { PASSWORD, type Person } from './server';

export interface Visit {
  /** The person's own language unless it is given; some of the demo people read Arabic. */
  locale?: 'en' | 'ar';
  dark?: boolean;
  /** Whether the tour of a first visit shows. */
  tour?: boolean;
  /** Makes this browser one of the person's devices, which reads and writes messages without asking for the PIN. */
  messages?: boolean;
}

/** Without this mark messages start by themselves four seconds in, at whichever step a test has reached by then. */
const messagesStarted = (userId: string) => `zemb.messages.setup.${accountCode(userId)}`;

/** Signs the page's browser in by a call, with the choices of the visit made on its device and in its account. */
export async function enter(
  page: Page,
  origin: string,
  username: string,
  { locale, dark, tour, messages }: Visit,
) {
  const post = async (path: string, data: object) => {
    const answer = await page.request.post(`${origin}/api/${path}`, { data, headers: { origin } });
    if (!answer.ok()) throw new Error(`/api/${path} as ${username}: ${await answer.text()}`);
    return answer.json();
  };
  const { user } = await post('auth/sign-in/username', { username, password: PASSWORD });
  const stored: Record<string, string> = tour ? {} : { 'zemb.shell-tour.seen': '1' };
  stored[messagesStarted(user.id)] = '1';
  if (messages) {
    const device = await page.request.post(`${origin}/test/message-device`, { data: { username } });
    if (!device.ok()) throw new Error(await device.text());
    stored[`zemb.messages.keyring.${accountCode(user.id)}`] = await device.text();
  }
  const chosen = { theme: dark ? 'original-dark' : undefined, locale: locale === 'ar' ? 'ar-SA' : locale };
  if (locale || dark) await post('mobile/preferences', { settings: chosen });
  // The device knows the account's choices at once, or they would change the screen a second into the test.
  const { settings = {} } = await (await page.request.get(`${origin}/api/mobile/preferences`)).json();
  if (settings.theme || settings.locale) {
    const record = { version: 1, look: settings.theme, locale: settings.locale?.slice(0, 2) };
    stored[accountKey(user.id)] = JSON.stringify(record);
  }
  await page.addInitScript(
    ({ origin, stored, visit }) => {
      // Only once: what the test changes afterwards has to outlive a reload.
      if (location.origin !== origin || localStorage.getItem(visit)) return;
      for (const [key, value] of Object.entries({ ...stored, [visit]: '1' }))
        localStorage.setItem(key, value);
    },
    { origin, stored, visit: `test.visit.${randomUUID()}` },
  );
}

/** `SLOW=6 npx playwright test …` runs on a processor six times slower, where faults of timing come out. */
async function slowDown(page: Page) {
  if (!process.env.SLOW) return;
  const device = await page.context().newCDPSession(page);
  await device.send('Emulation.setCPUThrottlingRate', { rate: Number(process.env.SLOW) });
}

/** With `LATE=1000 npx playwright test …` each call leaves up to a second later, and answers change their order. */
async function sendLate(context: BrowserContext) {
  const longest = Number(process.env.LATE ?? 0);
  if (!longest) return;
  await context.route('**/*', async (call) => {
    const isScript = !call.request().url().includes('/api/');
    await wait((Math.random() * longest) / (isScript ? 4 : 1));
    // The page may be gone by then.
    await call.fallback().catch(() => {});
  });
}

interface Fixtures {
  /** Console errors that a test expects, as parts of their texts; every other one fails it. */
  expectedErrors: string[];
  /** What the pages of all people have reported. */
  consoleErrors: string[];
  server: Server;
  /** Another browser's profile, which is as new. */
  anotherContext(): Promise<BrowserContext>;
  /** Another browser beside the test's `page`, in which nobody has signed in yet. */
  anotherDevice(): Promise<Page>;
  /**
   * Opens an address as a person, without the sign-in screen: `await openAs('noura', '/inbox', { locale: 'ar' })`.
   * The first call takes the test's `page`; each later one is another browser, and so another device.
   */
  openAs(username: string, address?: string, visit?: Visit): Promise<Page>;
}

const DOWN_LINE = new RegExp(`^WebSocket connection to '\\S+${NEWS_PATH}' failed`);

/** A test taps faster than any person, and to the app each of its taps comes a second after the one before. */
export const steadyHand = (context: BrowserContext) =>
  context.addInitScript(() => {
    let time = 0;
    addEventListener(
      'click',
      (click) => {
        // What a script taps has come at that very moment.
        if (!click.isTrusted) return;
        const { tapPause } = window as { tapPause?: number };
        time = tapPause === undefined ? Math.max(time, performance.now()) + 1000 : time + tapPause;
        Object.defineProperty(click, 'timeStamp', { value: time });
      },
      true,
    );
  });

/**
 * A page that has nothing else to do fetches and runs the screens that may open next, which would be a seventh of all
 * that the tests cost. So here it never has, until a test lets it `rest`.
 */
const neverRest = () => {
  const { requestIdleCallback } = window;
  const waiting: IdleRequestCallback[] = [];
  const rest = () => {
    Object.assign(window, { requestIdleCallback });
    for (const work of waiting) requestIdleCallback(work);
  };
  Object.assign(window, { rest, requestIdleCallback: (work: IdleRequestCallback) => waiting.push(work) });
};

export const rest = (page: Page) => page.evaluate('rest()');

/** Listens to a page's calls. What it gives waits until none has been under way for half a second. */
export function callsOf(page: Page) {
  const calls = new Set<Request>();
  let quietSince = Date.now();
  const end = (call: Request) => {
    calls.delete(call);
    quietSince = Date.now();
  };
  page.on('request', (call) => calls.add(call));
  page.on('requestfinished', end).on('requestfailed', end);
  const isQuiet = () => calls.size === 0 && Date.now() - quietSince > 500;
  return () => expect.poll(isQuiet, { message: 'No call is under way', intervals: [100] }).toBe(true);
}

/** Waits until the newest notification of a kind counts as read, which then calls on no other device. */
export const expectMet = (page: Page, kind: NotificationType) =>
  expect
    .poll(async () => {
      const answer = await page.request.get('/api/mobile/notifications');
      const { notifications }: NotificationPage = await answer.json();
      return notifications.find(({ type }) => type === kind)?.read;
    })
    .toBe(true);

export const button = (within: Pick<Page, 'getByRole'>, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

/** All that a screen reader finds on the page, with what was said to it in the last seconds. */
export async function heardOn(page: Page) {
  const reader = await page.context().newCDPSession(page);
  return JSON.stringify(await reader.send('Accessibility.getFullAXTree'));
}

/** Where something stands, once it shows: of a screen that is just being hidden or drawn, nothing can be measured. */
export async function boxOf(target: Locator) {
  for (;;) {
    await target.waitFor();
    const box = await target.boundingBox();
    if (box) return box;
  }
}

/** Taps a button, and once it has gone the same place again, as a finger does that taps twice. */
export async function tapTwice(target: Locator) {
  const page = target.page();
  // While it moves, a tap would miss it.
  await target.click({ trial: true });
  const { x, y, width, height } = await boxOf(target);
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await expect(target).toBeHidden();
  await page.evaluate('window.tapPause = 300');
  await tap();
  await page.evaluate('delete window.tapPause');
}

/**
 * Taps the upper part of `place` just as `words` show, like a finger that was meant for what stood there. A button that
 * is still busy then is tapped as soon as it answers, at the same moment to the app.
 */
export async function tapUnread(page: Page, place: Locator, words: string) {
  const { x, y, width, height } = await boxOf(place);
  await page.evaluate(
    ([x, y, words]) => {
      let shownAt: number | undefined;
      new MutationObserver((_, shown) => {
        if (!document.body.textContent?.includes(words)) return;
        shownAt ??= performance.now();
        const touched = document.elementFromPoint(x, y);
        if (touched?.closest('[aria-disabled]')) return;
        shown.disconnect();
        const click = new MouseEvent('click', { detail: 1, clientX: x, clientY: y, bubbles: true });
        touched?.dispatchEvent(Object.defineProperty(click, 'timeStamp', { value: shownAt }));
      }).observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
    },
    [x + width / 2, y + height / 4, words] as const,
  );
}

/** To the app no time passes meanwhile: a double tap is quick enough then, however busy the machine is. */
export async function inNoTime(page: Page, act: () => Promise<unknown>) {
  await page.evaluate(() => {
    const { now } = Date;
    const held = now();
    Object.assign(window, { now });
    Date.now = () => held;
  });
  await act();
  await page.evaluate('Date.now = window.now; 0');
}

/**
 * Does something, and waits for what then shows for a second or two. The page itself looks out for it: on a busy machine
 * it may be gone before the next look of an `expect`. `mark` is a part of its text or HTML, a button's new name too.
 */
export async function glimpse(page: Page, mark: string, act: () => Promise<unknown>) {
  await page.evaluate((mark) => {
    Object.assign(window, { isSeen: false });
    const holdsIt = (node: Node) =>
      (node instanceof Element ? node.outerHTML : node.nodeValue)?.includes(mark);
    new MutationObserver((changes, observer) => {
      const news = changes.flatMap(({ type, target, addedNodes }) =>
        type === 'childList' ? [...addedNodes] : [target],
      );
      if (!news.some(holdsIt)) return;
      observer.disconnect();
      Object.assign(window, { isSeen: true });
    }).observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributeFilter: ['aria-label'],
    });
  }, mark);
  await act();
  await expect.poll(() => page.evaluate('isSeen'), `"${mark}" shows`).toBe(true);
}

function hearErrors(context: BrowserContext, errors: string[]) {
  context.on('weberror', (fault) => errors.push(fault.error().message));
  context.on('console', (message) => {
    // The browser itself reports every try of a line whose server is away.
    if (message.type() !== 'error' || DOWN_LINE.test(message.text())) return;
    errors.push(`${message.text()} ${message.location().url}`);
  });
}

const beforeScripts = (context: BrowserContext) =>
  Promise.all([steadyHand(context), context.addInitScript(neverRest)]);

/** A call that a test holds up may still be with its handler as the test ends, which would fail it then. */
const stopHoldingUp = (context: BrowserContext) =>
  Promise.all([context, ...context.pages()].map((place) => place.unrouteAll({ behavior: 'ignoreErrors' })));

export const test = base.extend<
  Fixtures & { _combinedContextOptions: object },
  { runningServer: Server; devices: Devices }
>({
  devices: [
    async ({ runningServer }, use) => use(new Devices(runningServer.origin, beforeScripts)),
    { scope: 'worker' },
  ],
  runningServer: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixtures' names from the pattern.
    async ({}, use) => {
      const server = new Server();
      await server.start();
      await use(server);
      await server.close();
    },
    { scope: 'worker' },
  ],
  server: async ({ runningServer }, use) => {
    await runningServer.door('reset', {});
    await use(runningServer);
  },
  baseURL: async ({ runningServer }, use) => use(runningServer.origin),
  page: async ({ context }, use) => {
    const page = await context.newPage();
    await slowDown(page);
    await use(page);
  },
  // biome-ignore lint/correctness/noEmptyPattern: as above.
  expectedErrors: async ({}, use) => use([]),
  consoleErrors: async ({ expectedErrors }, use) => {
    const errors: string[] = [];
    await use(errors);
    expect(errors.filter((error) => !expectedErrors.some((part) => error.includes(part)))).toEqual([]);
  },
  anotherContext: async ({ browser, devices, _combinedContextOptions, consoleErrors }, use, { errors }) => {
    const contexts: BrowserContext[] = [];
    await use(async () => {
      const context = await devices.take(browser, _combinedContextOptions);
      contexts.push(context);
      hearErrors(context, consoleErrors);
      await sendLate(context);
      return context;
    });
    // After a failure a new worker goes on, with browsers of its own.
    if (errors.length) return;
    await Promise.all(
      contexts.map(async (context) => {
        await stopHoldingUp(context);
        await devices.giveBack(context);
      }),
    );
  },
  context: async ({ anotherContext }, use) => use(await anotherContext()),
  anotherDevice: async ({ anotherContext }, use) => {
    await use(async () => {
      const context = await anotherContext();
      const page = await context.newPage();
      await slowDown(page);
      return page;
    });
  },
  openAs: async ({ page, server, anotherDevice }, use) => {
    const unused = [page];
    await use(async (username, address = '/', visit = {}) => {
      const theirs = unused.pop() ?? (await anotherDevice());
      await enter(theirs, server.origin, username, visit);
      await theirs.goto(address);
      return theirs;
    });
  },
});

let published = 0;

/** Posts for the friends of whoever is signed in there, without the composer. Answers the post's id. */
export async function publish({ request }: Pick<Page, 'request'>, post: object): Promise<string> {
  const data = { idempotencyKey: `test-${published++}`, kind: 'post', audience: 'friends', ...post };
  const answer = await request.post('/api/mobile/posts', { data });
  expect(answer.ok(), await answer.text()).toBe(true);
  return (await answer.json()).postId;
}

/** Signs in through the screen, from wherever the page is. The tour of a first visit is left out. */
export async function signIn(page: Page, username: string) {
  await page.addInitScript(() => {
    if (location.protocol !== 'about:') localStorage.setItem('zemb.shell-tour.seen', '1');
  });
  await page.goto('/');
  await logIn(page, username);
  await expect(page).toHaveURL('/');
  const { user } = await (await page.request.get('/api/auth/get-session')).json();
  await page.evaluate((mark) => localStorage.setItem(mark, '1'), messagesStarted(user.id));
}

/** The same on the sign-in screen, which the page shows. */
export async function logIn(page: Page, username: string, password = PASSWORD) {
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill(username);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
}

/** Makes an account, from the sign-in screen on. Over the app then lies the tour of a first visit. */
export async function signUp(page: Page, server: Server, username: string) {
  const email = `${username}@demo.example`;
  const answers = { Day: '7', Month: '3', Year: '1995', Username: username, 'New password': PASSWORD };
  await page.getByRole('button', { name: 'Sign up' }).click();
  for (const [label, answer] of Object.entries(answers)) await page.getByLabel(label).fill(answer);
  await page.getByLabel('Email', { exact: true }).fill(email);
  await page.getByRole('radio', { name: 'Female' }).click();
  await page.getByLabel('Accept Terms of Use and Privacy Policy').click();
  await page.getByRole('button', { name: 'Create account' }).click();
  const code = page.getByLabel('Verification code');
  await expect(code).toBeFocused();
  await code.fill(await server.mailed(email));
  await code.press('Enter');
}

/** Signs out on the settings home, which the page shows. */
export async function signOut(page: Page) {
  await page.getByRole('button', { name: 'Sign out' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Sign out' }).click();
}

/** Meets the page's next call that sends something to this address; a poll of the same address passes by. */
export async function onNextSend(page: Page, address: string | RegExp, meet: (call: Route) => Promise<void>) {
  let isMet = false;
  await page.route(address, (call) => {
    if (isMet || call.request().method() === 'GET') return call.fallback();
    isMet = true;
    return meet(call);
  });
}

/** The server gets the page's next call to this address, and the page no answer. */
export const loseAnswer = (page: Page, address: string | RegExp) =>
  onNextSend(page, address, (call) => call.fetch().then(() => call.abort()));

/** The addresses of the files that lie on the browser's disk. The app's own list names one before it is there. */
export const keptFiles = (page: Page) =>
  page.evaluate(async () => {
    const answerOf = <T>(asked: IDBRequest<T>) =>
      new Promise<T>((resolve) => asked.addEventListener('success', () => resolve(asked.result)));
    // To open what is not there would make it, without a place for files.
    if (!(await indexedDB.databases()).some(({ name }) => name === 'zemb-files')) return [];
    const database = await answerOf(indexedDB.open('zemb-files'));
    const keys = await answerOf(database.transaction('files').objectStore('files').getAllKeys());
    database.close();
    return keys.map(String);
  });

/** Until the page is loaded anew, it hears of no write to the disk that it has come to an end. */
export const slowDisk = (page: Page) =>
  page.evaluate(() => Object.defineProperty(IDBTransaction.prototype, 'oncomplete', { set() {} }));

/** Puts the app into the background, or back in front. */
export const turnTo = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate(async (state) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    await new Promise((resolve) => setTimeout(resolve, 50));
  }, state);

/** Both, as a reader does who looks at something else. */
export async function comeBack(page: Page) {
  await turnTo(page, 'hidden');
  await turnTo(page, 'visible');
}

/** Goes to an address inside the running app, which keeps all that it holds in memory; `page.goto` starts it anew. */
export async function goTo(page: Page, address: string) {
  // Until its first screen is there, the app has no ear for it.
  await page.locator('#root [role=button]').first().waitFor({ state: 'attached' });
  await page.evaluate((address) => {
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}

/** Sets the server's clock, which only goes forward, and the phone's, which may be `off` by some milliseconds. */
export async function setClocks(server: Server, page: Page, time: number, off = 0) {
  const { now } = await server.door<{ now: string }>('clock', { advanceMs: 0 });
  await server.door('clock', { advanceMs: time - Date.parse(now) });
  await page.clock.setSystemTime(time + off);
}
