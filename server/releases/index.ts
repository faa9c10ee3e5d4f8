/** Hands out the app's own packages and their manifests, as they lie in the releases folder. */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { notFound } from '../base/refusal';

const MANIFEST = /^android(-beta)?-release\.json$/;
const PACKAGE = /^\w[\w.-]*\.apk$/;

function routes(app: FastifyInstance, { releasesDir }: House) {
  app.get<{ Params: { name: string } }>('/downloads/:name', PUBLIC, (request, reply) => {
    const { name } = request.params;
    const isManifest = MANIFEST.test(name);
    reply.header('cache-control', 'no-store');
    if ((isManifest || PACKAGE.test(name)) && existsSync(path.join(releasesDir, name))) {
      return reply.sendFile(name, releasesDir);
    }
    // Every start of the app asks, and having published nothing is no error.
    if (isManifest) return reply.status(204).send();
    throw notFound('There is nothing here.');
  });
}

export const releases: Area = { routes };
