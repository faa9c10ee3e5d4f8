import { chmodSync, existsSync, statSync } from 'node:fs';
import path from 'node:path';
import cookie from '@fastify/cookie';
import multipart from '@fastify/multipart';
import websocket from '@fastify/websocket';
import Fastify, { type FastifyInstance } from 'fastify';
import { createAuth, secretOf } from './account/auth';
import { areas } from './areas';
import { clock, MINUTE } from './base/clock';
import { correctDates } from './base/correction';
import { openDatabase } from './base/database';
import { guard, publicRoutes } from './base/gate';
import { type House, startAreas, stopAreas } from './base/house';
import { type Deliver, Outbox } from './base/mail';
import { onceRoutes, onceTable } from './base/once';
import { skipOvertaken } from './base/overtaken';
import { packed } from './base/packed';
import { Refusal } from './base/refusal';
import { Store } from './base/store';
import { cannotUpdate, createTables, rememberColumns } from './base/tables';
import { told, wrongProxies } from './base/trouble';
import { serveWebApp } from './base/web';
import { testDoor } from './testDoor';

export interface ServerOptions {
  /** Where the database, the uploads and the signing secret lie. */
  dataDir: string;
  /** A remote libSQL database in place of the file in `dataDir`. */
  databaseUrl?: string;
  /** The app's own packages and their manifests; "releases" in `dataDir` unless it is given. */
  releasesDir?: string;
  /** The exported web app. */
  webDir?: string;
  /** Opens the door that tests use. Never in a normal start. */
  testDoor?: boolean;
  unlimitedTries?: House['unlimitedTries'];
  /** Keeps passwords as a plain hash. For tests alone, which would spend most of their time on the real one. */
  quickPasswords?: boolean;
  /** Does not wait for the disk at every write. For tests alone, whose data need not outlive a power cut. */
  isShortLived?: boolean;
  onMail?: Deliver;
  /** The address under which other computers and phones reach the server. */
  publicOrigin?: string;
  /** Addresses or networks of proxies on other machines, whose word on who asks and how is taken. */
  trustedProxies?: string;
  /** STUN and TURN servers for the voice at tables. */
  ice?: House['ice'];
}

declare module 'fastify' {
  interface FastifyInstance {
    house: House;
  }
}

/** Without a byte in either direction. A phone may lose its line for a while in the middle of a video. */
const LONGEST_STALL = 2 * MINUTE;

const SENTENCES: Record<number, string> = { 413: 'That is too large to send.' };
const UNREADABLE = 'This request could not be read.';
const OUR_FAULT = 'Something went wrong on our side. Please try again in a moment.';

/** Nobody else who uses this computer reads the data: neither what will be written, nor what lies there already. */
function closeToOthers(dataDir: string) {
  process.umask(0o077);
  for (const name of ['uploads', 'zemb.db', 'zemb.db-wal', 'zemb.db-shm']) {
    const held = path.join(dataDir, name);
    if (existsSync(held)) chmodSync(held, statSync(held).mode & 0o700);
  }
}

async function openHouse(options: ServerOptions): Promise<House> {
  const { dataDir, publicOrigin, ice, unlimitedTries } = options;
  closeToOthers(dataDir);
  const releasesDir = path.resolve(options.releasesDir ?? path.join(dataDir, 'releases'));
  const database = openDatabase(dataDir, options.databaseUrl);
  if (options.isShortLived) database.settled = async () => {};
  const store = new Store(database);
  const outbox = new Outbox(options.onMail);
  const secret = secretOf(dataDir);
  // The sign-in works with the rest of the house, and makes the table of people that all others refer to.
  const house = {
    store,
    outbox,
    areas,
    dataDir,
    releasesDir,
    secret,
    publicOrigin,
    ice,
    unlimitedTries,
  } as House;
  let takeColumnsBack: (() => Promise<void>) | undefined;
  try {
    takeColumnsBack = await rememberColumns(store);
    house.auth = await createAuth(house, options);
    await createTables(store, [onceTable, ...areas.map((area) => area.tables ?? '')].join(';'));
  } catch (error) {
    await takeColumnsBack?.().catch((failure) => console.error('A column stays behind:', failure));
    await store.close();
    throw cannotUpdate(error);
  }
  return house;
}

function openApp(trustedProxies = ''): FastifyInstance {
  try {
    return Fastify({
      bodyLimit: 1_000_000,
      connectionTimeout: LONGEST_STALL,
      routerOptions: {
        maxParamLength: 200,
        // A field given twice counts once, so that every field is a text.
        querystringParser: (query) => Object.fromEntries(new URLSearchParams(query)),
      },
      // One stalled request must not keep the server from ending.
      forceCloseConnections: true,
      trustProxy: ['loopback', ...trustedProxies.split(/[\s,]+/).filter(Boolean)],
    });
  } catch (error) {
    // Nothing else of this comes from outside.
    throw wrongProxies(error as Error);
  }
}

export async function createServer(options: ServerOptions): Promise<FastifyInstance> {
  const app = openApp(options.trustedProxies);
  const house = await openHouse(options);
  app.decorate('house', house);
  await app.register(cookie);
  await app.register(multipart);
  await app.register(websocket, {
    options: { maxPayload: 256_000 },
    // Nor must a socket whose other end does not answer a goodbye.
    async preClose() {
      for (const socket of app.websocketServer.clients) socket.terminate();
    },
  });

  guard(app, house);
  skipOvertaken(app, house);
  app.addHook('onSend', async (request, reply) => {
    if (!request.url.startsWith('/api/')) return;
    // Phones run slow and fast: the app reckons with this clock, not with theirs.
    reply.header('x-zemb-time', clock.now());
    // A browser would have it on its disk after the sign-out, and a proxy might hand it to the next person.
    if (!reply.hasHeader('cache-control')) reply.header('cache-control', 'no-store');
  });
  app.addHook('onSend', packed);
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    if (error instanceof Refusal)
      return reply.status(error.status).send({ error: error.message, code: error.code });
    const status = error.statusCode ?? 500;
    if (status >= 500) console.error(`${request.method} ${request.url}:`, told(error));
    return reply.status(status).send({ error: SENTENCES[status] ?? (status < 500 ? UNREADABLE : OUR_FAULT) });
  });

  onceRoutes(app, house.store);
  for (const area of areas) area.routes?.(app, house);
  if (options.testDoor) publicRoutes(app, (door) => testDoor(door, house), '/test');
  serveWebApp(app, path.resolve(options.webDir ?? 'dist/web'));
  const stopCorrecting = clock.beforeCorrection((lead, done) => correctDates(house.store, lead, done));
  app.addHook('onReady', () => startAreas(house));
  app.addHook('onClose', async () => {
    stopCorrecting();
    await stopAreas(house);
    await house.store.close();
  });
  return app;
}
