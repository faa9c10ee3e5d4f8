import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { House } from './house';
import { Refusal } from './refusal';
import { signedIn, type Viewer } from './viewer';

declare module 'fastify' {
  interface FastifyRequest {
    /** Who asks. A public route has nobody here. */
    viewer: Viewer;
  }
  interface FastifyContextConfig {
    isPublic?: boolean;
  }
}

/** The options of a route that answers without a sign-in: `app.get('/terms', PUBLIC, …)`. */
export const PUBLIC = { config: { isPublic: true } };

/** Marks every route that `add` declares as public. */
export function publicRoutes(app: FastifyInstance, add: (open: FastifyInstance) => void, prefix = '') {
  app.register(
    async (open) => {
      open.addHook('onRoute', (route) => {
        route.config = { ...route.config, ...PUBLIC.config };
      });
      add(open);
    },
    { prefix },
  );
}

export const originOf = (request: FastifyRequest) => `${request.protocol}://${request.host}`;

/** What every request passes before its route, and before its body is read. */
export function guard(app: FastifyInstance, house: House) {
  app.decorateRequest('viewer');
  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    const { origin, upgrade } = request.headers;
    // Browsers send our cookies along when another site opens a socket, too.
    if ((request.method !== 'GET' || upgrade) && origin && origin !== originOf(request)) {
      throw new Refusal(403, 'This request came from another site.');
    }
    if (request.is404 || request.routeOptions.config.isPublic) return;
    request.viewer = await signedIn(house, request);
  });
}
