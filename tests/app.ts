// What every browser test stands on: the real server on an empty store, one for each worker.
import { type ChildProcess, spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test';
import { accountKey } from '@/design/appearanceStore';

export { expect, type Page } from '@playwright/test';

export const PASSWORD = 'demo-evening';

export interface Person {
  username: string;
  displayName?: string;
  gender?: 'male' | 'female';
  email?: string;
  locale?: 'en' | 'ar-SA';
  note?: 'two-factor' | 'unverified' | 'restricted';
}

async function freePort(): Promise<number> {
  const probe = createServer().listen(0);
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  probe.close();
  return port;
}

class Server {
  readonly origin: string;
  private readonly data = mkdtempSync(join(tmpdir(), 'zemb-test-'));
  private child?: ChildProcess;

  constructor(private readonly port: number) {
    this.origin = `http://localhost:${port}`;
  }

  async start() {
    const env = {
      ...process.env,
      PORT: String(this.port),
      DATA_DIR: this.data,
      TEST_DOOR: '1',
      PUSH_ORIGIN: this.origin,
    };
    this.child = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts'], { env, stdio: 'pipe' });
    this.child.stderr?.pipe(process.stderr);
    await new Promise<void>((resolve, reject) => {
      this.child?.stdout?.on('data', (text) => String(text).includes('Zemb is at') && resolve());
      this.child?.once('exit', (code) => reject(new Error(`The server ended with ${code}.`)));
    });
  }

  async stop() {
    if (!this.child || this.child.exitCode !== null) return;
    const ended = once(this.child, 'exit');
    this.child.kill();
    await ended;
  }

  async close() {
    await this.stop();
    rmSync(this.data, { recursive: true, force: true });
  }

  /** One call through the door for tests; server/testDoor.ts lists them. */
  async door<T>(path: string, body?: object): Promise<T> {
    const answer = await fetch(`${this.origin}/test/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { 'content-type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!answer.ok) throw new Error(`/test/${path}: ${await answer.text()}`);
    return answer.json() as Promise<T>;
  }

  people = (...people: Person[]) =>
    this.door<{ ids: Record<string, string> }>('people', { people }).then(({ ids }) => ids);

  /** Fills the store with the demo people and all that they have. */
  demo = () => this.door('reset', { seed: 'demo' });

  /** The newest code or link mailed to an address. */
  async mailed(to: string): Promise<string> {
    const { letters } = await this.door<{ letters: { to: string; secret: string }[] }>('outbox');
    const letter = letters.findLast((each) => each.to === to);
    if (!letter) throw new Error(`Nothing was mailed to ${to}.`);
    return letter.secret;
  }
}

export interface Visit {
  locale?: 'en' | 'ar';
  dark?: boolean;
  /** Whether the tour of a first visit shows. */
  tour?: boolean;
}

/** Signs the page's browser in by a call, with the choices of the visit made on its device and in its account. */
async function enter(page: Page, origin: string, username: string, { locale, dark, tour }: Visit) {
  const post = async (path: string, data: object) => {
    const answer = await page.request.post(`${origin}/api/${path}`, { data, headers: { origin } });
    if (!answer.ok()) throw new Error(`/api/${path} as ${username}: ${await answer.text()}`);
    return answer.json();
  };
  const { user } = await post('auth/sign-in/username', { username, password: PASSWORD });
  const stored: Record<string, string> = tour ? {} : { 'zemb.shell-tour.seen': '1' };
  if (locale || dark) {
    const look = dark ? 'original-dark' : undefined;
    stored[accountKey(user.id)] = JSON.stringify({ version: 1, look, locale });
    await post('mobile/preferences', {
      settings: { theme: look, locale: locale === 'ar' ? 'ar-SA' : locale },
    });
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

interface Fixtures {
  /** Console errors that a test expects, as parts of their texts; every other one fails it. */
  expectedErrors: string[];
  /** What the pages of all people have reported. */
  consoleErrors: string[];
  server: Server;
  /**
   * Opens an address as a person, without the sign-in screen: `await openAs('noura', '/inbox', { locale: 'ar' })`.
   * The first call takes the test's `page`; each later one is another browser, and so another device.
   */
  openAs(username: string, address?: string, visit?: Visit): Promise<Page>;
}

function hearErrors(context: BrowserContext, errors: string[]) {
  context.on('weberror', (fault) => errors.push(fault.error().message));
  context.on('console', (message) => {
    if (message.type() === 'error') errors.push(`${message.text()} ${message.location().url}`);
  });
}

export const test = base.extend<Fixtures, { runningServer: Server }>({
  runningServer: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the fixtures' names from the pattern.
    async ({}, use) => {
      const server = new Server(await freePort());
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
  // biome-ignore lint/correctness/noEmptyPattern: as above.
  expectedErrors: async ({}, use) => use([]),
  consoleErrors: async ({ expectedErrors }, use) => {
    const errors: string[] = [];
    await use(errors);
    expect(errors.filter((error) => !expectedErrors.some((part) => error.includes(part)))).toEqual([]);
  },
  context: async ({ context, consoleErrors }, use) => {
    hearErrors(context, consoleErrors);
    await use(context);
  },
  openAs: async ({ browser, page, server, consoleErrors }, use) => {
    const unused = [page];
    const others: BrowserContext[] = [];
    async function anotherDevice() {
      const context = await browser.newContext();
      others.push(context);
      hearErrors(context, consoleErrors);
      return context.newPage();
    }
    await use(async (username, address = '/', visit = {}) => {
      const theirs = unused.pop() ?? (await anotherDevice());
      await enter(theirs, server.origin, username, visit);
      await theirs.goto(address);
      return theirs;
    });
    await Promise.all(others.map((context) => context.close()));
  },
});

/** Signs in through the screen, from wherever the page is. The tour of a first visit is left out. */
export async function signIn(page: Page, username: string, password = PASSWORD) {
  await page.addInitScript(() => localStorage.setItem('zemb.shell-tour.seen', '1'));
  await page.goto('/');
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByLabel('Username or email').fill(username);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await expect(page).toHaveURL('/');
}

/** Puts the app into the background and back, as a reader does who looks at something else. */
export async function comeBack(page: Page) {
  await page.evaluate(async () => {
    for (const state of ['hidden', 'visible']) {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  });
}
