import { isVouched, succeeds } from '@/messages/engine/keys';
import { type Holder, LOCKED, type NewIdentity, type OwnKeys } from '@/messages/engine/protocol';
import { Refusal } from '../../base/refusal';
import type { Store } from '../../base/store';
import { backupOf } from './backup';
import { addDevice, type Caller, devicesOf } from './devices';
import { addIdentity, dropHolder, identitiesOf, keepHolder, keysChanged, parcelsFor } from './holders';
import { rightsOf } from './rights';

/** In one transaction: a new identity with the parcels of before it would make a device take itself for locked. */
export const ownKeys = (store: Store, caller: Caller): Promise<OwnKeys> =>
  store.transaction(async () => {
    const { userId } = caller;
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
            trialEndsAt: backup.trialEndsAt,
            epochs: (await parcelsFor(store, userId, backup.publicKey)).map(({ epoch }) => epoch),
          }
        : null,
      parcels: await parcelsFor(store, userId, devices.find(({ current }) => current)?.publicKey),
      ...(await rightsOf(store, caller, devices, !!backup)),
    };
  });

/**
 * Takes an account's next identity. One that an earlier one has signed removes a device. One without a signature is a
 * fresh start: it leaves nobody out, and is possible only while no PIN guards the account.
 */
export async function renewIdentity(store: Store, caller: Caller, next: NewIdentity) {
  const { userId } = caller;
  const { epoch, identity, holders } = next;
  const { identities, devices, backup, mayBegin, canRemoveOthersAt } = await ownKeys(store, caller);
  const named = (publicKey: string) => holders.find((holder) => holder.publicKey === publicKey);
  const asking = named(next.device.publicKey);
  if (!asking || !holders.every((holder) => isVouched(identity, holder))) {
    throw new Refusal(400, 'A device cannot remove itself.');
  }
  if (epoch !== identities.length) throw keysChanged();

  const held = [...devices, ...(backup ? [backup] : [])];
  const isHeld = ({ publicKey }: Holder) => held.some((holder) => holder.publicKey === publicKey);
  if (holders.some((holder) => holder !== asking && !isHeld(holder))) throw keysChanged();
  const leaving: Holder[] = devices.filter(({ publicKey }) => !named(publicKey));

  if (identity.signature === null) {
    if (backup || leaving.length > 0) throw keysChanged();
    if (!mayBegin) throw new Refusal(403, LOCKED);
  } else {
    const isOwnDevice = devices.some(({ current, publicKey }) => current && publicKey === asking.publicKey);
    if (!isOwnDevice || !identities.some((earlier) => succeeds(earlier, identity))) {
      throw new Refusal(403, 'This device cannot change your message keys.');
    }
    if (canRemoveOthersAt) throw new Refusal(403, 'This device is too new to remove your other devices.');
    // Who goes on from before a newcomer's keys cannot tell who else came since, and leaves them all out.
    const goesBack = !succeeds(identities.at(-1)!, identity);
    if (leaving.length === 0 || (leaving.length > 1 && !goesBack)) throw keysChanged();
    // With newcomers goes the PIN that nobody else has typed.
    const areNewcomers = devices.every(({ publicKey, trialEndsAt }) => named(publicKey) || trialEndsAt);
    if ((goesBack || areNewcomers) && backup?.trialEndsAt) leaving.push(backup);
    else if (backup && !named(backup.publicKey)) throw keysChanged();
  }
  await addIdentity(store, userId, epoch, identity);
  for (const holder of holders) await keepHolder(store, userId, holder, [{ epoch, sealed: holder.sealed }]);
  for (const { publicKey } of leaving) await dropHolder(store, userId, publicKey);
  // Last, for another one may have to make room.
  await addDevice(store, caller, { ...asking, label: next.device.label });
}
