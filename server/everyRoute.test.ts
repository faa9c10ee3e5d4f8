// Every route, found by itself, is tried by a stranger: signed out, with other people's ids, and with nonsense.
import { subscribe } from 'node:diagnostics_channel';
import { once } from 'node:events';
import { connect } from 'node:net';
import type { FastifyInstance, InjectOptions, RouteOptions } from 'fastify';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { stopAreas } from './base/house';
import { named, sql } from './base/sql';
import { DEMO_PASSWORD } from './demo/people';
import { startServer, type TestServer } from './testing';

/** The shapes that the last request was read with: they tell what a route takes. */
const shapes = vi.hoisted(() => new Set<z.ZodType>());
// Vitest lifts this mock above the imports, which is why `shapes` has to be hoisted as well. Only
// `read` is replaced; the rest of the module stays real.
vi.mock(import('./base/refusal'), async (original) => {
  const refusal = await original();
  const read: typeof refusal.read = (schema, value) => {
    // Noted before the value is read, so a shape is learnt even when the input is refused.
    shapes.add(schema);
    return refusal.read(schema, value);
  };
  return { ...refusal, read };
});

type Row = Record<string, unknown>;
type Shape = z.core.JSONSchema.JSONSchema;
interface Route {
  method: 'GET' | 'POST';
  url: string;
  isPublic: boolean;
}

const declared: RouteOptions[] = [];
// This has to stand before startServer runs: Fastify announces a new instance on this channel, and
// an onRoute hook hears only the routes that are added after it.
subscribe('fastify.initialization', (event) =>
  (event as { fastify: FastifyInstance }).fastify.addHook('onRoute', (route) => void declared.push(route)),
);

let server: TestServer;
let routes: Route[];
let cookies: Record<string, string>;
let before: Map<string, Row[]>;
let secrets: string[];

async function everyRow() {
  const { store } = server.app.house;
  const tables = await store.all<{ name: string }>(sql`SELECT name FROM sqlite_master WHERE type = 'table'`);
  const rows = new Map<string, Row[]>();
  for (const { name } of tables) rows.set(name, await store.all<Row>(sql`SELECT * FROM ${named(name)}`));
  return rows;
}

/**
 * Replaces the shared cookies, so every later `ask` speaks as this person unless its options say
 * otherwise.
 */
async function signIn(username: string) {
  const { raw } = await server.client()('POST /api/auth/sign-in/username', {
    username,
    password: DEMO_PASSWORD,
  });
  cookies = Object.fromEntries(raw.cookies.map(({ name, value }) => [name, value]));
}

beforeAll(async () => {
  server = await startServer({ testDoor: true, webDir: 'dist/not-built' });
  // One route's work is to print what it is sent.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await server.client()('POST /test/reset', { seed: 'demo' });
  // No bot moves and nothing expires: whatever changes from here on, the stranger did it.
  await stopAreas(server.app.house);
  // A route may be declared with one method or a list, and becomes one entry for each. The filter
  // drops the others, such as the HEAD that Fastify adds to a GET.
  routes = declared
    .filter(({ url }) => !url.startsWith('/test/'))
    .flatMap(({ method, url, config }) =>
      [method].flat().map((each) => ({ method: each as Route['method'], url, isPublic: !!config?.isPublic })),
    )
    .filter(({ method }) => ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'].includes(method));
  // Taken before the stranger exists, so that the stranger's own email, session and rows count
  // neither as secrets nor as other people's.
  before = await everyRow();
  // Values of 16 characters or fewer are left out, as they could turn up in an answer by chance. A
  // null becomes the text "null" and drops out the same way.
  const column = (table: string, name: string, where = (_: Row) => true) =>
    before
      .get(table)!
      .flatMap((row) => (where(row) && String(row[name]).length > 16 ? [String(row[name])] : []));
  secrets = [
    ...column('user', 'email'),
    ...column('session', 'token'),
    ...column('account', 'password'),
    ...column('post', 'body', ({ audience }) => audience !== 'everyone'),
  ];
  await server.person('a_stranger');
  await signIn('a_stranger');
}, 60_000);
afterAll(() => server.stop());

/** Values that fit a shape, one for each of its choices, with `id` wherever a text is wanted. */
function fitting(shape: Shape, id: string): unknown[] {
  const choices = shape.anyOf ?? shape.oneOf;
  if (choices) return choices.flatMap((choice) => fitting(choice, id));
  if (shape.const !== undefined) return [shape.const];
  if (shape.enum) return shape.enum;
  if (shape.type === 'array') return [fitting((shape.items ?? {}) as Shape, id).slice(0, 1)];
  // At least 1, or the minimum if that is higher: a minimum of 0 gives 1, a minimum of 18 gives
  // 18.
  if (shape.type === 'number' || shape.type === 'integer') return [Math.max(1, shape.minimum ?? 1)];
  if (shape.type === 'boolean') return [true];
  // Texts land here, and so does any shape without a known type.
  if (shape.type !== 'object') return [id];
  const fields = Object.entries(shape.properties ?? {}).map(
    ([name, field]) => [name, fitting(field as Shape, id)] as const,
  );
  // The smallest object that fits: the required fields alone, each with its first value.
  const least = Object.fromEntries(
    fields.filter(([name]) => shape.required?.includes(name)).map(([name, values]) => [name, values[0]]),
  );
  // Changes one field at a time instead of trying every combination. With a required `kind` of a
  // or b and an optional `note`, the result is {kind: a}, {kind: b} and {kind: a, note: id}.
  const varied = fields.flatMap(([name, values]) => values.map((value) => ({ ...least, [name]: value })));
  // The same object can arise more than once, as {kind: a} does above, so the JSON text serves as
  // the key.
  return [...new Map([least, ...varied].map((each) => [JSON.stringify(each), each])).values()];
}

const addressOf = ({ url }: Route, values: string[]) => {
  const left = [...values];
  // Once the values run out the last one is repeated, so ['1'] fills every place. Encoding keeps a
  // value such as "../.." within its own part of the path.
  return url.replace(/:\w+|\*/g, () => encodeURIComponent(left.shift() ?? values.at(-1)!));
};

/**
 * Holds one entry for each route, the latest. The tests compare it with {} at their end, so one
 * run names every route at fault instead of stopping at the first.
 */
const faults = new Map<string, string>();

/** Sends `input` as the body, or as the query of a GET, and notes what must never happen. */
async function ask(route: Route, ids: string[], input: unknown, options: InjectOptions = {}) {
  const url = addressOf(route, ids);
  const sent =
    route.method === 'GET'
      ? { query: new URLSearchParams(input as Record<string, string>).toString() }
      : { payload: JSON.stringify(input), headers: { 'content-type': 'application/json' } };
  // `options` comes last, so that a caller can replace the cookies, the payload or the sender's
  // address.
  const answer = await server.app.inject({ method: route.method, url, cookies, ...sent, ...options });
  // Only successful answers are searched, and a secret has to appear as a whole JSON string, with
  // its quotation marks.
  const told =
    answer.statusCode < 400 && secrets.find((secret) => answer.body.includes(JSON.stringify(secret)));
  const fault = answer.statusCode === 500 ? 'broke' : told && `told "${told}"`;
  if (fault)
    faults.set(`${route.method} ${route.url}`, `${fault} at ${url} ${JSON.stringify(input)?.slice(0, 200)}`);
  return answer;
}

/** What a route takes, learnt by sending it nothing. */
async function inputsOf(route: Route, ids: string[]): Promise<Row[]> {
  shapes.clear();
  await ask(route, ids, {});
  // `io: 'input'` describes what is sent, before any transformation. What JSON Schema cannot
  // express becomes "any" instead of throwing, and fitting then answers it with the id.
  const taken = [...shapes].map((shape) => z.toJSONSchema(shape, { io: 'input', unrepresentable: 'any' }));
  // In a pair the last id is the row's own, the one before it its parent's. A route that reads no
  // shape gives an empty list.
  return taken.flatMap((shape) => fitting(shape, ids.at(-1)!)) as Row[];
}

test('what is not marked public answers nobody who is signed out', async () => {
  // Guards against passing on nothing: if the hook had caught no routes, the loops in these tests
  // would have nothing to check.
  expect(routes.length).toBeGreaterThan(100);
  const open: string[] = [];
  for (const route of routes) {
    const { statusCode } = await ask(route, ['1'], {}, { cookies: {} });
    if (route.isPublic) open.push(`${route.method} ${route.url}`);
    else expect(statusCode, route.url).toBe(401);
  }
  // A new public route under /api/ fails here until it is added to the list; those of /api/auth/
  // are left out.
  expect(open.filter((route) => route.includes(' /api/') && !route.includes('/api/auth/')).sort()).toEqual([
    'GET /api/app-update',
    'GET /api/client-config',
    'GET /api/mobile/arcade/voice',
    'GET /api/mobile/auth-policy',
    'POST /api/appeals',
    'POST /api/telemetry/errors',
  ]);
});

test('with the ids of other people a stranger reads nothing private, and takes nothing away', async () => {
  faults.clear();
  // A row of each table by itself, and under each thing that it belongs to.
  const ids = [...before.values()].flatMap((rows) => {
    // Prefers a row that not everyone may see, then the last one. An empty table gives {} and so
    // no ids.
    const row = rows.find(({ audience }) => audience && audience !== 'everyone') ?? rows.at(-1) ?? {};
    const own = [row.id, row.username, row.code].filter((value) => typeof value === 'string');
    const parents = Object.keys(row).filter((name) => /Id$/.test(name) && typeof row[name] === 'string');
    // The id alone serves addresses with one place, the pairs of parent and id those with two.
    return own.flatMap((id) => [[id], ...parents.map((name) => [String(row[name]), id])]);
  });
  for (const route of routes) {
    // An address without places counts as one, since the ids are still tried in the body or query.
    const places = Math.min(2, route.url.match(/:\w+|\*/g)?.length || 1);
    for (const tried of ids.filter(({ length }) => length === places)) {
      for (const input of await inputsOf(route, tried)) await ask(route, tried, input);
    }
  }
  expect(Object.fromEntries(faults)).toEqual({});
  const after = await everyRow();
  // A table counts as touched when an earlier row has changed or gone. Added rows do not count,
  // because a stranger may well write something new.
  const touched = [...before].filter(([table, rows]) => {
    const kept = new Set(after.get(table)!.map((row) => JSON.stringify(row)));
    return rows.some((row) => !kept.has(JSON.stringify(row)));
  });
  // Whoever has a table's code may sit down at it.
  expect(touched.map(([table]) => table)).toEqual(['arcadeTable']);
}, 300_000);

test('whatever one stranger sends by the hundred, the next is heard', async () => {
  for (const route of routes.filter(({ isPublic, method }) => isPublic && method === 'POST')) {
    const [input = {}] = await inputsOf(route, ['1']);
    // With no cookies, the address is all that tells the two senders apart, so a limit shared by
    // all senders would show up as a 429 for the second.
    const from = (remoteAddress: string) => ask(route, ['1'], input, { remoteAddress, cookies: {} });
    await Promise.all(Array.from({ length: 150 }, () => from('203.0.113.1')));
    expect((await from('203.0.113.2')).statusCode, route.url).not.toBe(429);
  }
});

test('a request that stalls loses its line, on every route, and holds up nobody', async () => {
  const { server: http } = server.app;
  expect(http.timeout).toBeGreaterThan(0);
  const usual = http.timeout;
  // Set before any connection opens, since Node applies a changed timeout only to new ones. One
  // second keeps the test short, and the last line restores the usual value.
  http.timeout = 1000;
  const { port } = new URL(await server.app.listen({ host: '127.0.0.1', port: 0 }));
  const cookie = Object.entries(cookies).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  const lines = routes
    .filter(({ method }) => method !== 'GET')
    .map((route) => {
      const line = connect(Number(port), '127.0.0.1').on('error', () => {});
      const head = [
        `${route.method} ${addressOf(route, ['1'])} HTTP/1.1`,
        'host: localhost',
        `cookie: ${cookie.join('; ')}`,
        'content-type: application/json',
        'content-length: 99',
      ];
      // The head promises 99 bytes but only "{" follows, so the server is left waiting for the
      // rest.
      line.write([...head, '', '{'].join('\r\n'));
      // Unread data would keep the socket from closing, so whatever the server answers is read and
      // dropped.
      return once(line.resume(), 'close');
    });
  // Asked while the stalled lines are still open: this is the proof that they hold up nobody.
  expect((await server.app.inject({ url: '/api/mobile/feed', cookies })).statusCode).toBe(200);
  await Promise.all(lines);
  http.timeout = usual;
});

const NONSENSE = [
  null,
  true,
  -1,
  1e308,
  0.5,
  '',
  '\0',
  "'; --",
  '__proto__',
  '../..',
  'x'.repeat(5000),
  [[]],
  { text: '1' },
];

test('no broken, wrongly typed or oversized input breaks a route', async () => {
  faults.clear();
  // Somebody with posts, chats and tables gets past more doors than a stranger.
  await signIn('layla_n');
  // Emptied because this person may rightly read some of what was listed; from here on only a 500
  // is a fault.
  secrets = [];
  const ids = [...before.values()].map((rows) => rows.at(-1)?.id).filter((id) => typeof id === 'string');
  for (const route of routes) {
    // The nonsense goes into the address too, cut to 150 characters. A GET gets it there alone.
    for (const value of NONSENSE)
      await ask(route, [String(value).slice(0, 150)], route.method === 'GET' ? {} : value);
    for (const [type, payload] of [
      ['application/json', '{"cut'],
      ['application/json', `"${'x'.repeat(1_100_000)}"`],
      ['text/plain', 'words'],
      ['multipart/form-data', 'no boundary'],
      [
        'multipart/form-data; boundary=b',
        '--b\r\ncontent-disposition: form-data; name="file"; filename="a"\r\n\r\ncut',
      ],
    ]) {
      // The options replace the payload, so `type` as the third argument only serves the note
      // about a fault.
      if (route.method !== 'GET')
        await ask(route, ['1'], type, { payload, headers: { 'content-type': type } });
    }
    for (const id of ids) {
      const inputs = await inputsOf(route, [id]);
      // Goes on to the next id until one gets far enough for the route to read a shape; after that
      // one the loop ends.
      if (!inputs.length) continue;
      for (const input of inputs) {
        // Only the last field is spoilt. The others keep fitting values, so that the request is
        // not turned away for them first.
        const name = Object.keys(input ?? {}).at(-1);
        for (const value of name ? NONSENSE : []) await ask(route, [id], { ...input, [name!]: value });
      }
      break;
    }
  }
  expect(Object.fromEntries(faults)).toEqual({});
  expect((await server.app.inject({ url: '/api/mobile/feed', cookies })).statusCode).toBe(200);
}, 300_000);
