// Keys for made-up people. Here, and for them alone, the server plays their devices; it stores what it would for anybody.

import { base64 } from '@/core/bytes';
import { makeBackup, type StretchedPin, stretchPin } from '@/messages/engine/backup';
import type { StoredKeyring } from '@/messages/engine/keyring';
import { devicePass, identityOf, newSecret, pairKey, publicKeyOf, vouchFor } from '@/messages/engine/keys';
import type { Identity, NewBackup } from '@/messages/engine/protocol';
import { clock, DAY } from '../../base/clock';
import { Refusal } from '../../base/refusal';
import type { Store } from '../../base/store';
import { idCalled } from '../../people/usernames';
import { addBackup } from '../keys/backup';
import { addDevice } from '../keys/devices';
import { addIdentity, identitiesOf } from '../keys/holders';

export const DEMO_PIN = '2468';

interface Keys {
  seed: Uint8Array;
  identity: Identity;
  backup: NewBackup;
  pairKeys: Map<string, Uint8Array>;
}

export type Player = Keys & { id: string };

// Curve arithmetic and scrypt are slow, and tests fill the store again and again: a process makes each key once.
const made = new Map<string, Keys>();
let stretchedPin: Promise<StretchedPin> | undefined;

async function keysOf(username: string): Promise<Keys> {
  stretchedPin ??= stretchPin(DEMO_PIN);
  const pin = await stretchedPin;
  if (!made.has(username)) {
    const seed = newSecret();
    const identity = identityOf(seed);
    made.set(username, {
      seed,
      identity,
      backup: makeBackup(pin, [identity], () => seed),
      pairKeys: new Map(),
    });
  }
  return made.get(username)!;
}

export function keyBetween(one: Player, other: Player): Uint8Array {
  const { boxKey } = other.identity;
  if (!one.pairKeys.has(boxKey)) {
    one.pairKeys.set(boxKey, other.pairKeys.get(one.identity.boxKey) ?? pairKey(one.seed, boxKey));
  }
  return one.pairKeys.get(boxKey)!;
}

/** Gives a person keys, with their backup under the demo's PIN, unless that was done before. */
export async function withKeys(store: Store, username: string): Promise<Player> {
  const id = await idCalled(store, username);
  const keys = await keysOf(username);
  const newest = (await identitiesOf(store, id)).at(-1);
  if (!newest) {
    await addIdentity(store, id, 0, keys.identity);
    await addBackup(store, id, keys.backup);
  } else if (newest.boxKey !== keys.identity.boxKey) {
    throw new Refusal(409, `A device of ${username} has made keys of its own, which the server cannot use.`);
  }
  return { ...keys, id };
}

/** Adds a device that the person has had for a week, and answers what its secure store holds. */
export async function longHeldDevice(store: Store, username: string): Promise<StoredKeyring> {
  const { id, seed, identity } = await withKeys(store, username);
  const secret = newSecret();
  const device = { ...vouchFor(seed, publicKeyOf(secret)), label: 'Phone' };
  await addDevice(store, { userId: id, pass: devicePass(secret) }, device, new Date(clock.now() - 7 * DAY));
  return { deviceSecret: base64(secret), seeds: { [identity.boxKey]: base64(seed) } };
}
