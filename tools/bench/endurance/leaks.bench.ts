// Fifty rounds through the main screens of one running app: what is left over at the end?
import { type CDPSession, expect, type Locator, type Page } from '@playwright/test';
import type { Server } from '../../../tests/server';
import type { BenchRow } from '../run';
import { type DeviceOf, onDevices } from './onDevices';

const ROUNDS = Number(process.env.ROUNDS ?? 50);
const PATIENT = { timeout: 30_000 };
/** As in a browser, and as on the phone, whose engine makes no machine code. */
const ENGINES = { '': [], ', without machine code': ['--js-flags=--jitless'] };

/** Runs before the app, and keeps book of its timers, frame requests and sockets. */
const BOOKKEEPER = `{
  const running = (window.running = { timers: new Set(), sockets: new Set() });
  for (const [start, stop, repeats] of [
    ['setTimeout', 'clearTimeout'],
    ['setInterval', 'clearInterval', true],
    ['requestAnimationFrame', 'cancelAnimationFrame'],
  ]) {
    const [begin, end] = [window[start], window[stop]];
    const keyOf = (id) => (start === 'requestAnimationFrame' ? -id : id);
    window[start] = (work, wait, ...values) => {
      const id = begin((...given) => (repeats || running.timers.delete(keyOf(id)), work(...given)), wait, ...values);
      running.timers.add(keyOf(id));
      return id;
    };
    window[stop] = (id) => (running.timers.delete(keyOf(id)), end(id));
  }
  window.WebSocket = class extends WebSocket {
    constructor(...given) {
      super(...given);
      running.sockets.add(this);
      this.addEventListener('close', () => running.sockets.delete(this));
    }
  };
}`;

/** By taps, as a person goes: an address put into the history would end the screens below it. */
async function round(page: Page) {
  const seen = (what: Locator) => what.filter({ visible: true }).first();
  const tab = (name: string) => page.getByRole('tab', { name }).click();
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const link = (name: string | RegExp) => page.getByRole('link', { name });
  async function visit(door: Locator, content: Locator, there?: () => Promise<void>) {
    const from = page.url();
    // At its beginning: the middle of a text may be a link.
    await seen(door).click({ position: { x: 10, y: 10 } });
    await expect(page).not.toHaveURL(from, PATIENT);
    await expect(seen(content)).toBeVisible(PATIENT);
    await there?.();
    await page.goBack();
    await expect(page).toHaveURL(from, PATIENT);
  }

  await visit(page.getByText('Round and round'), page.getByLabel('Comment by Sami'));
  await button('Create a post').click();
  await visit(button(/^Zemba$/), page.getByLabel('Caption', { exact: true }));
  await visit(link('@maya_rose'), page.getByRole('article'));
  await visit(link('@layla_n'), page.getByRole('article'), () =>
    visit(button('Settings'), button('Sign out'), () =>
      visit(button('Zemb Arcade'), button('New table'), () =>
        visit(button(/Tic-Tac-Toe Layla/), page.getByText('1 of 2 seated')),
      ),
    ),
  );
  await tab('Inbox');
  await tab('Messages');
  await visit(button(/Once more/), page.getByRole('article').getByText('Once more'));
  await tab('Notifications');
  await tab('Vozez Izir');
  await visit(link(/^House of Kites/), page.getByText(/Season/));
  await tab('Timeline');
}

/**
 * The bytes of what the engine made of the app's code. It drops what has not run for long and makes more for what runs
 * often, which says nothing about what the app holds.
 */
async function compiledCode(device: CDPSession): Promise<number> {
  const chunks: string[] = [];
  device.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await device.send('HeapProfiler.takeHeapSnapshot');
  const { snapshot, nodes } = JSON.parse(chunks.join(''));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [code, size] = [types[0].indexOf('code'), fields.indexOf('self_size')];
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length)
    if (nodes[node] === code) bytes += nodes[node + size];
  return bytes;
}

/**
 * What the page holds at rest. Polls come and go, and a screen that has just gone may be held until the next one goes:
 * the least of several looks counts, each after another round.
 */
async function leastHeld(page: Page) {
  const looks: Record<'timers' | 'listeners' | 'sockets' | 'nodes' | 'heap', number>[] = [];
  while (looks.length < 4) {
    await round(page);
    // A control has one listener more once the mouse has left it for the first time.
    await page.mouse.move(-1, -1);
    await page.waitForTimeout(2000);
    const device = await page.context().newCDPSession(page);
    await device.send('HeapProfiler.collectGarbage');
    const { jsEventListeners: listeners, nodes } = await device.send('Memory.getDOMCounters');
    const { usedSize } = await device.send('Runtime.getHeapUsage');
    const [timers, sockets] = await page.evaluate<number[]>('[running.timers.size, running.sockets.size]');
    const heap = usedSize - (await compiledCode(device));
    await device.detach();
    looks.push({ timers, listeners, sockets, nodes, heap });
  }
  return (what: keyof (typeof looks)[0]) => Math.min(...looks.map((look) => look[what]));
}

async function measure(engine: string, server: Server, deviceOf: DeviceOf): Promise<BenchRow[]> {
  await server.demo();
  const page = await deviceOf('layla_n');
  await page.addInitScript(BOOKKEEPER);
  const body = 'Round and round with @maya_rose and @layla_n';
  const data = { kind: 'post', audience: 'friends', body, idempotencyKey: 'round' };
  const { postId } = await (await page.request.post('/api/mobile/posts', { data })).json();
  await server.callAs('sami_waves', `posts/${postId}/comments`, { body: 'Again?' });
  const lines = [{ by: 'omar_dunes', body: 'Once more' }];
  await server.conversation({ members: ['layla_n', 'omar_dunes', 'maya_rose'], lines });
  await server.door('table', { game: 'tictactoe', players: ['layla_n'], lobby: true });

  await page.goto('/');
  // The first round fetches the code of every screen.
  await round(page);
  const before = await leastHeld(page);
  for (let done = 0; done < ROUNDS; done += 1) await round(page);
  const after = await leastHeld(page);

  const [from, to] = [before('heap'), after('heap')];
  const megabytes = (bytes: number) => (bytes / 1e6).toFixed(1);
  const what = `${ROUNDS} rounds through the main screens${engine}`;
  return [
    ...(['timers', 'listeners', 'sockets', 'nodes'] as const).map((kind) => ({
      what: `${what}: ${kind}`,
      figure: `${before(kind)} → ${after(kind)}`,
      aim: 'no more',
    })),
    {
      what: `${what}: heap without compiled code`,
      figure: `${megabytes(from)} → ${megabytes(to)} MB, ${(100 * (to / from - 1)).toFixed(1)} %`,
      aim: '≤ 10 %',
    },
  ];
}

export default async function leaks(): Promise<BenchRow[]> {
  const rows: BenchRow[] = [];
  for (const [engine, flags] of Object.entries(ENGINES))
    rows.push(...(await onDevices((...given) => measure(engine, ...given), flags)));
  return rows;
}
