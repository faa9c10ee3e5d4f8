import type { FastifyInstance } from 'fastify';
import type { Auth } from '../account/auth';
import type { IceSettings } from '../arcade/voice/iceServers';
import type { FileKind } from '../files/files';
import type { Outbox } from './mail';
import type { Store } from './store';

/** What every area of the server works with. */
export interface House {
  store: Store;
  auth: Auth;
  outbox: Outbox;
  areas: Area[];
  dataDir: string;
  releasesDir: string;
  /** Signs sessions, and whatever else must come back unchanged. */
  secret: string;
  publicOrigin?: string;
  ice?: IceSettings;
  /** Tests sign in by the dozen. */
  unlimitedTries?: boolean;
}

/** The ids of the demo's people, by username. */
export type DemoIds = Record<string, string>;

type Stop = () => unknown;

/** One folder of the server. */
export interface Area {
  /** `CREATE TABLE` and `CREATE INDEX`. Rows go with what they belong to: `REFERENCES user ON DELETE CASCADE`. */
  tables?: string;
  /** Each route has `request.viewer`, unless it is marked `PUBLIC`. */
  routes?(app: FastifyInstance, house: House): void;
  /** The rules for the files that its things have. */
  files?: FileKind[];
  /** Adds its part to the demo, after the people and the areas listed before it. */
  demo?(house: House, ids: DemoIds): Promise<void>;
  /** Paths under `/test`, open to anybody, and there only for tests. */
  testRoutes?(door: FastifyInstance, house: House): void;
  /** Starts its timers, and answers how to stop them. A test's reset stops, empties the store and starts again. */
  start?(house: House): Stop | Promise<Stop>;
}

/** What an area keeps in memory, once for each server: `const socketsOf = perHouse(() => new Map())`. */
export function perHouse<Kept>(create: (house: House) => Kept): (house: House) => Kept {
  const kept = new WeakMap<House, Kept>();
  return (house) => {
    if (!kept.has(house)) kept.set(house, create(house));
    return kept.get(house) as Kept;
  };
}

const stopsOf = perHouse<Stop[]>(() => []);

export async function startAreas(house: House): Promise<void> {
  for (const area of house.areas) if (area.start) stopsOf(house).unshift(await area.start(house));
}

export async function stopAreas(house: House): Promise<void> {
  for (const stop of stopsOf(house).splice(0)) await stop();
}
