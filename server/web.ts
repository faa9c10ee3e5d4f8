/*
 * Serves files from a folder through Fastify, whole or in part, and hands out the web app wherever
 * no other route answers. Requests that reach the not-found handler are sorted into API paths,
 * files and routes of the app; text goes out in Brotli where the browser takes it, and the rest
 * falls through to `sendFile`.
 */
import { createReadStream } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';

const TYPES: Record<string, string> = {
  html: 'text/html; charset=utf-8',
  js: 'text/javascript; charset=utf-8',
  css: 'text/css; charset=utf-8',
  json: 'application/json',
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  gif: 'image/gif',
  ico: 'image/x-icon',
  ttf: 'font/ttf',
  woff2: 'font/woff2',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
  webm: 'video/webm',
  mp4: 'video/mp4',
};

const compress = promisify(brotliCompress);
const WORTH_COMPRESSING = /\.(html|js|css|json|svg|ttf)$/;

/**
 * Sends one file of a folder, or answers false when the folder holds none of that name. Parts of a file are
 * sent on request, which videos and sounds need to be wound.
 */
export async function sendFile(request: FastifyRequest, reply: FastifyReply, folder: string, name: string) {
  // Normalizing behind a leading slash drops leading `..` parts: `/../a.js` becomes `/a.js` before
  // it is joined to the folder.
  const file = path.join(folder, path.normalize(`/${name}`));
  const held = await stat(file).catch(() => null);
  if (!held?.isFile()) return false;
  reply.header(
    'content-type',
    TYPES[path.extname(file).slice(1).toLowerCase()] ?? 'application/octet-stream',
  );
  reply.header('x-content-type-options', 'nosniff');
  // Captures of a view lose pictures that do not say so.
  reply.header('access-control-allow-origin', '*');
  reply.header('accept-ranges', 'bytes');
  // Takes `0-99`, `100-` and `-500`. Several ranges at once, or a lone dash, get the whole file.
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  if (range && (range[1] || range[2])) {
    // Of 1000 bytes, `-200` gives 800 to 999, and `900-2000` is cut to 900 to 999. `1000-` starts
    // past the end at 999 and is answered with 416.
    const start = range[1] ? Number(range[1]) : Math.max(0, held.size - Number(range[2]));
    const end = range[1] && range[2] ? Math.min(Number(range[2]), held.size - 1) : held.size - 1;
    if (start > end) {
      reply.status(416).header('content-range', `bytes */${held.size}`).send();
      return true;
    }
    reply.status(206).header('content-range', `bytes ${start}-${end}/${held.size}`);
    // `end` is inclusive, hence the 1 added to the length.
    reply.header('content-length', end - start + 1).send(createReadStream(file, { start, end }));
    return true;
  }
  reply.header('content-length', held.size).send(createReadStream(file));
  return true;
}

/** The exported web app: its files, and the app itself at every address that is one of its routes. */
export function serveWebApp(app: FastifyInstance, folder: string) {
  // Holds promises instead of finished buffers, so requests that arrive during a compression share
  // it.
  const compressed = new Map<string, Promise<Buffer>>();

  app.setNotFoundHandler(async (request, reply) => {
    const name = decodeURIComponent(new URL(request.url, 'http://local').pathname);
    if (request.method !== 'GET' || name.startsWith('/api/') || name.startsWith('/uploads/')) {
      return reply.status(404).send({ error: 'There is nothing here.' });
    }
    const isAsset = /^\/(_expo\/static|assets)\//.test(name);
    const isFile = path.extname(name) !== '';
    // A path without an extension is taken for a route of the app and gets its page; one with an
    // extension must exist as a file.
    const sent = isFile ? name : '/index.html';
    reply.header('cache-control', isAsset ? 'public, max-age=31536000, immutable' : 'no-cache');

    if (WORTH_COMPRESSING.test(sent) && request.headers['accept-encoding']?.includes('br')) {
      const file = path.join(folder, path.normalize(sent));
      const held = await stat(file).catch(() => null);
      if (held) {
        // The time of change is part of the key, so a rebuilt file is compressed anew.
        const key = `${file} ${held.mtimeMs}`;
        const parameters = { [constants.BROTLI_PARAM_QUALITY]: 6 };
        const body =
          compressed.get(key) ?? readFile(file).then((data) => compress(data, { params: parameters }));
        compressed.set(key, body);
        reply.header('content-encoding', 'br').header('vary', 'accept-encoding');
        reply.header('content-type', TYPES[path.extname(sent).slice(1)]);
        return reply.send(await body);
      }
    }
    if (await sendFile(request, reply, folder, sent)) return reply;
    // The header was meant for a found file; left in place, it would let browsers keep a missing
    // asset's 404 for a year.
    reply.removeHeader('cache-control');
    if (isFile) return reply.status(404).send({ error: 'There is nothing here.' });
    // Reached when `index.html` itself is missing, as every other name has an extension.
    return reply.status(503).type('text/plain').send('The web app is not built yet: run "npm start".');
  });
}
