import path from 'node:path';
import cookie from '@fastify/cookie';
import Fastify, { type FastifyInstance } from 'fastify';
import { areas } from './areas';
import { authRoutes, createAuth, originOf } from './auth';
import { createHouse, type House } from './house';
import { type Letter, Outbox } from './mail';
import { Refusal } from './refusal';
import { createTables, openStore } from './store';
import { testDoor } from './testDoor';
import { DEMO_PICTURES } from './uploads';
import { serveFolder, serveWebApp } from './web';

export interface ServerOptions {
  /** Where the database, the uploads and the signing secret lie. */
  dataDir: string;
  /** A remote libSQL database in place of the file in `dataDir`. */
  databaseUrl?: string;
  /** The exported web app. */
  webDir?: string;
  /** Opens the door that tests use. Never in a normal start. */
  testDoor?: boolean;
  /** Tests sign in by the dozen. */
  unlimitedTries?: boolean;
  onMail?: (letter: Letter) => void;
  /** The service that phones hold a notification connection to; none stands beside this server. */
  pushOrigin?: string;
}

declare module 'fastify' {
  interface FastifyInstance {
    house: House;
  }
}

const SENTENCES: Record<number, string> = { 413: 'That is too large to send.' };
const UNREADABLE = 'This request could not be read.';
const OUR_FAULT = 'Something went wrong on our side. Please try again in a moment.';

export async function createServer(options: ServerOptions): Promise<FastifyInstance> {
  const store = await openStore(options.dataDir, options.databaseUrl);
  const outbox = new Outbox(options.onMail);
  const auth = await createAuth(store, outbox, options);
  const house = createHouse({
    store,
    auth,
    outbox,
    dataDir: options.dataDir,
    pushOrigin: options.pushOrigin,
  });
  await createTables(store, areas.map((area) => area.tables ?? '').join('\n'));

  const app = Fastify({
    bodyLimit: 1_000_000,
    routerOptions: {
      maxParamLength: 200,
      // A field given twice counts once, so that every field is a text.
      querystringParser: (query) => Object.fromEntries(new URLSearchParams(query)),
    },
    trustProxy: 'loopback',
  });
  app.decorate('house', house);
  await app.register(cookie);

  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    const { origin } = request.headers;
    if (request.method !== 'GET' && origin && origin !== originOf(request)) {
      throw new Refusal(403, 'This request came from another site.');
    }
  });
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    if (error instanceof Refusal)
      return reply.status(error.status).send({ error: error.message, code: error.code });
    const status = error.statusCode ?? 500;
    if (status >= 500) console.error(`${request.method} ${request.url}`, error);
    return reply.status(status).send({ error: SENTENCES[status] ?? (status < 500 ? UNREADABLE : OUR_FAULT) });
  });

  authRoutes(app, auth);
  for (const area of areas) area.routes?.(app, house);
  if (options.testDoor) testDoor(app, house);
  serveFolder(app, '/uploads/', path.join(options.dataDir, 'uploads'));
  serveFolder(app, '/uploads/demo/', DEMO_PICTURES);
  serveFolder(app, '/stickers/', path.join(DEMO_PICTURES, 'stickers'));
  serveWebApp(app, path.resolve(options.webDir ?? 'dist/web'));
  app.addHook('onClose', async () => store.close());
  return app;
}
