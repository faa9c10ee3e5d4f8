// The browsers of a worker's tests. Starting one and compiling the app in it would be half the work of a short test.
import type { Browser, BrowserContext, CDPSession, Page } from '@playwright/test';

interface Device {
  context: BrowserContext;
  /** A page without scripts, which keeps the browser's process from one test to the next. */
  keeper: Page;
  tools: CDPSession;
}

/** What would stay with a context for good: a test calls it on a page. */
const LASTING = ['addInitScript', 'exposeBinding', 'exposeFunction', 'routeWebSocket', 'setExtraHTTPHeaders'];

interface Looks {
  retryWithProgressAndTimeouts(progress: object, pauses: number[], look: object): Promise<unknown>;
}

/**
 * Playwright looks for what is not there yet after 20, 50, 100 and 100 ms, but then only every half second: a tenth of
 * all that the tests take. It has no setting for that.
 */
function lookOften(page: Page) {
  const { _connection } = page as unknown as { _connection: { toImpl(page: Page): { mainFrame(): Looks } } };
  const everyFrame = Object.getPrototypeOf(_connection.toImpl(page).mainFrame());
  everyFrame.retryWithProgressAndBackoff = function (this: Looks, progress: object, look: object) {
    return this.retryWithProgressAndTimeouts(progress, [20, 50, 100], look);
  };
}

/** Whoever takes a device finds it as new: only its process lives on, with the code that it has compiled. */
export class Devices {
  private free: Device[] = [];
  private taken = new Map<BrowserContext, Device>();
  private options: { permissions?: string[] } = {};

  constructor(
    private origin: string,
    private prepare: (context: BrowserContext) => Promise<unknown>,
  ) {}

  /** The options are the test's, which Playwright itself gives to each new context. */
  async take(browser: Browser, options: object): Promise<BrowserContext> {
    if (JSON.stringify(options) !== JSON.stringify(this.options))
      await Promise.all(this.free.splice(0).map(({ context }) => context.close()));
    this.options = options;
    const device = this.free.pop() ?? (await this.start(browser));
    this.taken.set(device.context, device);
    return device.context;
  }

  private async start(browser: Browser): Promise<Device> {
    const context = await browser.newContext();
    const keeper = await context.newPage();
    lookOften(keeper);
    await keeper.goto(`${this.origin}/test/outbox`);
    await keeper.evaluate('ownDate = Date; 0');
    await context.addInitScript(() => {
      // Each page holds this until it has ended, and so can write no more.
      navigator.locks?.request('test.page', { mode: 'shared' }, () => new Promise(() => {})).catch(() => {});
    });
    await this.prepare(context);
    const refuse = (name: string) => () => {
      throw new Error(`The next test would find what ${name} leaves in the context: call it on the page.`);
    };
    const everyPage = context.pages.bind(context);
    Object.assign(context, {
      ...Object.fromEntries(LASTING.map((name) => [name, refuse(name)])),
      pages: () => everyPage().filter((page) => page !== keeper),
    });
    return { context, keeper, tools: await context.newCDPSession(keeper) };
  }

  /** Clears away all that the test has left. */
  async giveBack(context: BrowserContext) {
    const device = this.taken.get(context);
    if (!device) return;
    this.taken.delete(context);
    const { keeper, tools } = device;
    // A clock that was set cannot be taken out again.
    if (await keeper.evaluate('Date !== ownDate')) return context.close();
    await Promise.all(context.pages().map((page) => page.close()));
    for (const event of ['console', 'weberror', 'request'] as const) context.removeAllListeners(event);
    await context.setOffline(false);
    await context.setGeolocation(null);
    await context.clearPermissions();
    // An empty list would refuse them all.
    if (this.options.permissions) await context.grantPermissions(this.options.permissions);
    await context.clearCookies();
    await keeper.evaluate(() => navigator.locks.request('test.page', () => localStorage.clear()));
    await tools.send('Storage.clearDataForOrigin', { origin: this.origin, storageTypes: 'all' });
    await tools.send('Network.clearBrowserCache');
    // The process itself lets go of what it has fetched once it may keep nothing.
    await tools.send('Network.enable');
    await tools.send('Network.setCacheDisabled', { cacheDisabled: true });
    await tools.send('Network.setCacheDisabled', { cacheDisabled: false });
    this.free.push(device);
  }
}
