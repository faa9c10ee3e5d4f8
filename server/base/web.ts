import { existsSync } from 'node:fs';
import { stat } from 'node:fs/promises';
import path from 'node:path';
import files from '@fastify/static';
import type { FastifyInstance, FastifyReply } from 'fastify';
import { publicRoutes } from './gate';

const FOREVER = 'public, max-age=31536000, immutable';

/** For a picture that never changes under its name. Captures of a view lose those that no other origin may read. */
export const keptForever = (reply: FastifyReply) =>
  reply.header('cache-control', FOREVER).header('access-control-allow-origin', '*');

/** Serves a folder whose files never change under their name. */
export function serveFolder(app: FastifyInstance, prefix: string, folder: string) {
  publicRoutes(app, (open) =>
    open.register(files, {
      root: folder,
      prefix,
      decorateReply: false,
      index: false,
      cacheControl: false,
      setHeaders: keptForever,
    }),
  );
}

/** The exported web app: its files, and the app itself at every address that is one of its routes. */
export function serveWebApp(app: FastifyInstance, folder: string) {
  app.register(files, { root: folder, serve: false, cacheControl: false, preCompressed: true });

  app.setNotFoundHandler(async (request, reply) => {
    const address = decodeURIComponent(new URL(`http://local${request.url}`).pathname);
    const isRoute = path.extname(address) === '';
    const name = isRoute ? '/index.html' : path.normalize(address);
    const file = path.join(folder, name);
    const held = await stat(file).catch(() => null);
    if (request.method !== 'GET' || /^\/(api|uploads)\//.test(address) || !held?.isFile()) {
      if (isRoute && request.method === 'GET' && !address.startsWith('/api/') && !existsSync(folder)) {
        return reply.status(503).type('text/plain').send('The web app is not built yet: run "npm start".');
      }
      return reply.status(404).send({ error: 'There is nothing here.' });
    }
    const isHashed = /^\/(_expo\/static|assets)\//.test(name);
    return reply.header('cache-control', isHashed ? FOREVER : 'no-cache').sendFile(name);
  });
}
