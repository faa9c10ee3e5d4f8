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

/** A household has one address of the old kind, or all that begin with the same four groups of the new. */
export function networkOf(address: string): string {
  if (!address.includes(':') || address.includes('.')) return address;
  const [start, end] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const left = Array(Math.max(0, 8 - start.length - (end?.length ?? 0))).fill('0');
  return [...start, ...left, ...(end ?? [])].slice(0, 4).join(':');
}

/** This computer, as its browsers and the Android emulator call it. */
const LOCAL_NAMES = ['localhost', '127.0.0.1', '[::1]', '10.0.2.2'];

/**
 * Links in letters and answers are made from the name that a request used, and any site can point a name of its own
 * at this computer. So only known names are answered, in a proxy's headers as in the request's own.
 */
function checkName(request: FastifyRequest, names: string[]) {
  const isKnown = (host = '') => names.includes(host.replace(/:\d+$/, '').toLowerCase());
  const isSound = /^https?$/.test(request.protocol) && URL.canParse(originOf(request));
  if (!isSound || !isKnown(request.host) || !isKnown(request.headers.host)) {
    throw new Refusal(
      421,
      'This server does not answer to that name. Its setting PUBLIC_ORIGIN says to which.',
    );
  }
}

/** What every request passes before its route, and before its body is read. */
export function guard(app: FastifyInstance, house: House) {
  const names = house.publicOrigin ? [...LOCAL_NAMES, new URL(house.publicOrigin).hostname] : LOCAL_NAMES;
  app.decorateRequest('viewer');
  app.addHook('onRequest', async (request, reply) => {
    reply.header('x-content-type-options', 'nosniff');
    checkName(request, names);
    const { origin, upgrade } = request.headers;
    // Browsers send our cookies along when another site opens a socket, too.
    if ((request.method !== 'GET' || upgrade) && origin && origin !== originOf(request)) {
      throw new Refusal(403, 'This request came from another site.');
    }
    if (request.is404 || request.routeOptions.config.isPublic) return;
    request.viewer = await signedIn(house, request);
  });
}
