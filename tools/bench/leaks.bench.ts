// Fifty rounds through the main screens of one running app: what is left over at the end?
import { type CDPSession, expect, type Locator, type Page } from '@playwright/test';
import type { Table } from '../../server/arcade/table';
import { goTo } from '../../tests/app';
import { onDevices } from './onDevices';
import type { BenchRow } from './run';

/**
 * An empty ROUNDS gives 0 and one that is no number gives NaN; either way the loop below does
 * nothing, and both looks follow the same single round.
 */
const ROUNDS = Number(process.env.ROUNDS ?? 50);
const PATIENT = { timeout: 30_000 };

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

type Visit = [address: string, content: Locator];

/**
 * Each visit has to be back at the tab bar before the next address opens, so that rounds can
 * follow one another.
 */
async function round(page: Page, visits: Visit[]) {
  const tab = (name: string) => page.getByRole('tab', { name }).click();
  for (const name of ['Inbox', 'Messages', 'Notifications', 'Vozez Izir', 'Timeline']) await tab(name);
  for (const [address, content] of visits) {
    await goTo(page, address);
    // Hidden matches are passed over, and taking the first keeps several visible ones from failing
    // the strict check for a single element.
    await expect(content.filter({ visible: true }).first()).toBeVisible(PATIENT);
    await page.goBack();
    await expect(page.getByRole('tab', { name: 'Timeline' })).toBeVisible(PATIENT);
  }
}

/** The bytes of the machine code and feedback that the engine makes for whatever runs often. */
async function compiledCode(device: CDPSession): Promise<number> {
  const chunks: string[] = [];
  // The snapshot comes in pieces through this event while the command below runs, so the listener
  // has to be there first. The pieces are parsed only once joined.
  device.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => chunks.push(chunk));
  await device.send('HeapProfiler.takeHeapSnapshot');
  const { snapshot, nodes } = JSON.parse(chunks.join(''));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  // A node's type is an index into the names in types[0], and nodes is one flat list with
  // fields.length numbers for each node. With seven fields and self_size at place 3, the third
  // node starts at 14 and its size is at 17. The loop compares the first number of each node, so
  // it counts on the type being the first field.
  const [code, size] = [types[0].indexOf('code'), fields.indexOf('self_size')];
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length)
    if (nodes[node] === code) bytes += nodes[node + size];
  return bytes;
}

/** What the page holds at rest. Polls come and go, so the least of several looks counts. */
async function held(page: Page) {
  const device = await page.context().newCDPSession(page);
  const looks: Record<'timers' | 'listeners' | 'sockets' | 'nodes' | 'heap', number>[] = [];
  while (looks.length < 4) {
    await page.waitForTimeout(2000);
    // Without this, objects that nothing holds any more but that are not yet collected would count
    // as left over.
    await device.send('HeapProfiler.collectGarbage');
    const { jsEventListeners: listeners, nodes } = await device.send('Memory.getDOMCounters');
    const { usedSize: heap } = await device.send('Runtime.getHeapUsage');
    // A string, as running is a global of the page, made by BOOKKEEPER; in a page loaded without
    // that script this throws.
    const [timers, sockets] = await page.evaluate<number[]>('[running.timers.size, running.sockets.size]');
    looks.push({ timers, listeners, sockets, nodes, heap });
  }
  // Taken once, after the looks, so that the snapshot's own work stays out of the four heap
  // figures.
  const code = await compiledCode(device);
  await device.detach();
  // Each kind has its own minimum, so timers may come from one look and heap from another: 12, 9,
  // 11 and 10 timers give 9.
  return { code, least: (what: keyof (typeof looks)[0]) => Math.min(...looks.map((look) => look[what])) };
}

/**
 * Megabytes are decimal, and a heap that shrank gives a negative share. From 40,000,000 to
 * 42,000,000 bytes reads "40.0 → 42.0 MB, 5.0 %".
 */
function growth(what: string, before: number, after: number): BenchRow {
  const [from, to] = [before, after].map((bytes) => (bytes / 1e6).toFixed(1));
  return { what, figure: `${from} → ${to} MB, ${(100 * (after / before - 1)).toFixed(1)} %`, aim: '≤ 10 %' };
}

export default function leaks(): Promise<BenchRow[]> {
  return onDevices(async (server, deviceOf) => {
    await server.demo();
    const page = await deviceOf('layla_n');
    // Has to come before the first goto: init scripts run only in documents loaded afterwards, and
    // the app must find the timers and sockets already wrapped.
    await page.addInitScript(BOOKKEEPER);
    const data = { kind: 'post', audience: 'friends', body: 'Round and round', idempotencyKey: 'round' };
    const { postId } = await (await page.request.post('/api/mobile/posts', { data })).json();
    await server.callAs('sami_waves', `posts/${postId}/comments`, { body: 'Again?' });
    const lines = [{ by: 'omar_dunes', body: 'Once more' }];
    const chat = await server.conversation({ members: ['layla_n', 'omar_dunes', 'maya_rose'], lines });
    const table = await server.door<Table>('table', { game: 'tictactoe', players: ['layla_n'], lobby: true });
    const visits: Visit[] = [
      [`/post/${postId}`, page.getByLabel('Comment by Sami')],
      ['/composer', page.getByLabel('Caption', { exact: true })],
      ['/profile/maya_rose', page.getByRole('article')],
      [`/chat/${chat}`, page.getByRole('article').getByText('Once more')],
      ['/arcade', page.getByRole('button', { name: 'New table' })],
      [`/arcade/table/${table.id}`, page.getByText('1 of 2 seated')],
      ['/title/show/250', page.getByText(/Season/)],
      ['/settings', page.getByRole('button', { name: 'Sign out' })],
    ];

    await page.goto('/');
    // The first round fetches the code of every screen.
    await round(page, visits);
    // What the screens keep after a first visit belongs to the starting figure, so that only
    // growth in the further rounds shows.
    const before = await held(page);
    for (let done = 0; done < ROUNDS; done += 1) await round(page, visits);
    const after = await held(page);

    const what = `${ROUNDS} rounds through the main screens`;
    return [
      ...(['timers', 'listeners', 'sockets', 'nodes'] as const).map((kind) => ({
        what: `${what}: ${kind}`,
        figure: `${before.least(kind)} → ${after.least(kind)}`,
        aim: 'no more',
      })),
      growth(`${what}: heap`, before.least('heap'), after.least('heap')),
      growth(
        `${what}: heap without compiled code`,
        before.least('heap') - before.code,
        after.least('heap') - after.code,
      ),
    ];
  });
}
