import { isVouched, succeeds } from '@/messages/engine/keys';
import type { Holder, NewIdentity, OwnDevice, OwnKeys } from '@/messages/engine/protocol';
import { clock, DAY, HOUR } from '../../base/clock';
import { Refusal } from '../../base/refusal';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { backupOf } from './backup';
import {
  addIdentity,
  dropHolder,
  hashOf,
  identitiesOf,
  keepHolder,
  keysChanged,
  parcelsFor,
} from './holders';

export const MAX_DEVICES = 50;
const NEW_FOR = 3 * DAY;
/** Whoever gets into an account must not be able to shut its owner's devices out before the owner notices. */
const MAY_REMOVE_AFTER = DAY;
const SEEN_STEP = HOUR;

/** A signed-in device, which need not be among the account's yet. */
export interface Caller {
  userId: string;
  pass: string;
}

async function devicesOf(store: Store, { userId, pass }: Caller): Promise<OwnDevice[]> {
  const rows = await store.all<Omit<OwnDevice, 'current' | 'isNew'> & { passHash: string }>(
    sql`SELECT publicKey, vouch, passHash, label, addedAt, lastSeenAt
      FROM messageDevice JOIN keyHolder USING (userId, publicKey) WHERE userId = ${userId} ORDER BY addedAt`,
  );
  return rows.map(({ passHash, ...device }, place) => ({
    ...device,
    current: passHash === hashOf(pass),
    isNew: place > 0 && clock.now() - Date.parse(device.addedAt) < NEW_FOR,
  }));
}

function canRemoveOthersAt(devices: OwnDevice[]): string | null {
  const newcomer = devices.slice(1).find(({ current }) => current);
  const from = newcomer ? Date.parse(newcomer.addedAt) + MAY_REMOVE_AFTER : 0;
  return from > clock.now() ? new Date(from).toISOString() : null;
}

/** In one transaction: a new identity with the parcels of before it would make a device take itself for locked. */
export const ownKeys = (store: Store, caller: Caller): Promise<OwnKeys> =>
  store.transaction(async () => {
    const { userId, pass } = caller;
    await store.run(sql`UPDATE messageDevice SET lastSeenAt = ${clock.date()}
      WHERE userId = ${userId} AND passHash = ${hashOf(pass)} AND lastSeenAt < ${new Date(clock.now() - SEEN_STEP)}`);
    const devices = await devicesOf(store, caller);
    const backup = await backupOf(store, userId);
    return {
      identities: await identitiesOf(store, userId),
      devices,
      backup: backup
        ? {
            publicKey: backup.publicKey,
            vouch: backup.vouch,
            salt: backup.salt,
            cost: backup.cost,
            epochs: (await parcelsFor(store, userId, backup.publicKey)).map(({ epoch }) => epoch),
          }
        : null,
      parcels: await parcelsFor(store, userId, devices.find(({ current }) => current)?.publicKey),
      canRemoveOthersAt: canRemoveOthersAt(devices),
    };
  });

export async function addDevice(
  store: Store,
  caller: Caller,
  device: Holder & { label: string },
  at = clock.date(),
) {
  const devices = await devicesOf(store, caller);
  if (devices.some(({ publicKey }) => publicKey === device.publicKey)) return;
  if (devices.length >= MAX_DEVICES) {
    throw new Refusal(409, 'Too many devices can read your messages. Remove one of them first.');
  }
  await keepHolder(store, caller.userId, device);
  await store.run(sql`INSERT INTO messageDevice (userId, publicKey, passHash, label, addedAt, lastSeenAt)
    VALUES (${caller.userId}, ${device.publicKey}, ${hashOf(caller.pass)}, ${device.label}, ${at}, ${at})`);
}

/** Without a PIN a sign-in is all that a new device needs, so a removed one must not come back on its old one. */
async function requireSignInSinceRemoval(store: Store, userId: string, sessionToken: string | undefined) {
  const removal =
    await store.get(sql`SELECT 1 FROM messageIdentity WHERE userId = ${userId} AND signature IS NOT NULL
    AND createdAt > (SELECT createdAt FROM session WHERE token = ${sessionToken})`);
  if (removal) throw new Refusal(403, 'Sign out and in again to use messages on this device.');
}

/**
 * Takes an account's next identity. One that the last has signed may leave devices behind. One without a signature
 * is a fresh start: it leaves nobody out, and is possible only while no PIN guards the account.
 */
export async function renewIdentity(store: Store, caller: Caller, next: NewIdentity, sessionToken?: string) {
  const { userId } = caller;
  const { epoch, identity, holders } = next;
  const { identities, devices, backup } = await ownKeys(store, caller);
  const named = (publicKey: string) => holders.find((holder) => holder.publicKey === publicKey);
  const asking = named(next.device.publicKey);
  if (!asking || !holders.every((holder) => isVouched(identity, holder))) {
    throw new Refusal(400, 'A device cannot remove itself.');
  }
  if (epoch !== identities.length) throw keysChanged();

  const held = [...devices, ...(backup ? [backup] : [])].map(({ publicKey }) => publicKey);
  const leftOut = held.filter((publicKey) => !named(publicKey));
  if (holders.some((holder) => holder !== asking && !held.includes(holder.publicKey))) throw keysChanged();

  if (identity.signature === null) {
    if (backup || leftOut.length > 0) throw keysChanged();
    await requireSignInSinceRemoval(store, userId, sessionToken);
    await addDevice(store, caller, { ...asking, label: next.device.label });
  } else {
    const isOwnDevice = devices.some(({ current, publicKey }) => current && publicKey === asking.publicKey);
    if (!isOwnDevice || !succeeds(identities[epoch - 1], identity)) {
      throw new Refusal(403, 'This device cannot change your message keys.');
    }
    if (canRemoveOthersAt(devices))
      throw new Refusal(403, 'This device is too new to remove your other devices.');
    if (leftOut.length !== 1 || leftOut[0] === backup?.publicKey) throw keysChanged();
    await dropHolder(store, userId, leftOut[0]);
  }
  await addIdentity(store, userId, epoch, identity);
  for (const holder of holders) await keepHolder(store, userId, holder, [{ epoch, sealed: holder.sealed }]);
}
