import type { Holder, OwnDevice } from '@/messages/engine/protocol';
import { clock, DAY } from '../../base/clock';
import { Refusal } from '../../base/refusal';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { dropHolder, hashOf, keepHolder } from './holders';

export const MAX_DEVICES = 50;
export const WEEK = 7 * DAY;
const NEW_FOR = 3 * DAY;
/** A browser that keeps nothing is a new device at each sign-in, and nobody may be left who could remove the earlier ones. */
const FORGOTTEN_AFTER = 2 * WEEK;

/** A signed-in device, which need not be among the account's yet. */
export interface Caller {
  userId: string;
  pass: string;
  sessionToken?: string;
}

/** Of a device or PIN: null once it is over. */
export const runningTrial = () =>
  sql`CASE WHEN trialEndsAt > ${clock.date()} THEN trialEndsAt END AS trialEndsAt`;

export async function devicesOf(store: Store, { userId, pass }: Caller): Promise<OwnDevice[]> {
  const rows = await store.all<Omit<OwnDevice, 'current' | 'isNew'> & { passHash: string }>(
    sql`SELECT publicKey, vouch, passHash, label, addedAt, lastSeenAt, ${runningTrial()}
      FROM messageDevice JOIN keyHolder USING (userId, publicKey) WHERE userId = ${userId} ORDER BY addedAt`,
  );
  return rows.map(({ passHash, ...device }, place) => ({
    ...device,
    current: passHash === hashOf(pass),
    isNew: !!device.trialEndsAt || (place > 0 && clock.now() - Date.parse(device.addedAt) < NEW_FOR),
  }));
}

/** Every device but an account's first begins on trial. */
export async function addDevice(
  store: Store,
  caller: Caller,
  device: Holder & { label: string },
  at = clock.date(),
) {
  const devices = await devicesOf(store, caller);
  if (devices.some(({ publicKey }) => publicKey === device.publicKey)) return;
  if (devices.length >= MAX_DEVICES) {
    const [idlest] = devices.toSorted((one, other) => one.lastSeenAt.localeCompare(other.lastSeenAt));
    if (Date.parse(idlest.lastSeenAt) + FORGOTTEN_AFTER > clock.now())
      throw new Refusal(409, 'Too many devices can read your messages. Remove one of them first.');
    await dropHolder(store, caller.userId, idlest.publicKey);
  }
  const trialEndsAt = devices.length > 0 ? new Date(at.getTime() + WEEK) : null;
  await keepHolder(store, caller.userId, device);
  await store.run(sql`INSERT INTO messageDevice (userId, publicKey, passHash, label, addedAt, lastSeenAt, trialEndsAt)
    VALUES (${caller.userId}, ${device.publicKey}, ${hashOf(caller.pass)}, ${device.label}, ${at}, ${at}, ${trialEndsAt})`);
}
