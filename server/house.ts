import type { FastifyInstance, FastifyRequest } from 'fastify';
import { type Auth, headersOf, RESTRICTED } from './auth';
import type { Outbox } from './mail';
import { Refusal } from './refusal';
import type { Store } from './store';

/** The signed-in person of a request. */
export interface Viewer {
  id: string;
  name: string;
  username: string;
  image: string | null;
  displayName: string | null;
  coverUrl: string | null;
  gender: 'male' | 'female' | null;
  birthDate: string | null;
  locale: string | null;
  homeCity: string | null;
  cityConfirmed: boolean;
  travelCity: string | null;
  isPrivate: boolean;
  isAdmin: boolean;
  isPrime: boolean;
  flock: string | null;
}

/** What every area of the server works with. */
export interface House {
  store: Store;
  auth: Auth;
  outbox: Outbox;
  dataDir: string;
  pushOrigin?: string;
  /** Who asks. Nobody, or an address not verified yet, is refused. */
  signedIn(request: FastifyRequest): Promise<Viewer>;
}

/** One area: the tables it keeps and the paths it answers. */
export interface Area {
  tables?: string;
  routes?(app: FastifyInstance, house: House): void;
}

export function createHouse(parts: Omit<House, 'signedIn'>): House {
  return {
    ...parts,
    async signedIn(request) {
      const session = await parts.auth.api.getSession({
        headers: headersOf(request),
        query: { disableRefresh: true },
      });
      if (!session) throw new Refusal(401, 'Please sign in again.');
      // A sign-in that was under way while the account was closed may have left a session behind.
      if (session.user.restricted) throw new Refusal(403, RESTRICTED, 'ACCOUNT_RESTRICTED');
      if (!session.user.emailVerified) throw new Refusal(403, 'Please verify your email address first.');
      return session.user as unknown as Viewer;
    },
  };
}
