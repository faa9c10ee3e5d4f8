/*
 * Stores the account's identities, and the holders, devices or backups, that carry its keys. Each
 * holder has a vouch and one sealed parcel for each epoch that it can open. Devices and backups
 * are both added through keepHolder and removed through dropHolder, so the two kinds follow the
 * same rules.
 */
import { createHash } from 'node:crypto';
import { isVouched } from '@/messages/engine/keys';
import { type Holder, type Identity, KEYS_CHANGED, type Parcel } from '@/messages/engine/protocol';
import { clock } from '../../base/clock';
import { Refusal } from '../../base/refusal';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';

export const keysChanged = () =>
  new Refusal(409, 'The message keys have just changed. Please try again.', KEYS_CHANGED);

/**
 * Serves both for a device's pass and for a PIN's proof, so a change here would make the stored
 * hashes of both useless.
 */
export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('base64');

/**
 * Callers rely on the order: the last one is the newest, and the number of identities is the next
 * epoch.
 */
export const identitiesOf = (store: Store, userId: string) =>
  store.all<Identity>(
    sql`SELECT boxKey, signKey, signature FROM messageIdentity WHERE userId = ${userId} ORDER BY epoch`,
  );

export const addIdentity = (store: Store, userId: string, epoch: number, identity: Identity) =>
  store.run(sql`INSERT INTO messageIdentity (userId, epoch, boxKey, signKey, signature, createdAt)
    VALUES (${userId}, ${epoch}, ${identity.boxKey}, ${identity.signKey}, ${identity.signature}, ${clock.date()})`);

/** A session alone adds no holder: it takes the account's newest seed. */
export async function requireVouch(store: Store, userId: string, holder: Holder): Promise<void> {
  // An account without any identity is refused as well, since nothing could have vouched for the
  // holder.
  const newest = (await identitiesOf(store, userId)).at(-1);
  if (!newest || !isVouched(newest, holder)) throw keysChanged();
}

/**
 * A holder that is there already gets the new vouch, which a new identity makes necessary, while a
 * parcel already stored for an epoch is left as it was. Calling it again without parcels therefore
 * takes none away.
 */
export const keepHolder = (
  store: Store,
  userId: string,
  { publicKey, vouch }: Holder,
  parcels: Parcel[] = [],
) =>
  store.batch([
    sql`INSERT INTO keyHolder (userId, publicKey, vouch) VALUES (${userId}, ${publicKey}, ${vouch})
      ON CONFLICT DO UPDATE SET vouch = excluded.vouch`,
    ...parcels.map(
      ({ epoch, sealed }) => sql`INSERT OR IGNORE INTO keyParcel (userId, publicKey, epoch, sealed)
        VALUES (${userId}, ${publicKey}, ${epoch}, ${sealed})`,
    ),
  ]);

/** Its parcels, and the device or backup that it is, go with it. */
export const dropHolder = (store: Store, userId: string, publicKey: string) =>
  store.run(sql`DELETE FROM keyHolder WHERE userId = ${userId} AND publicKey = ${publicKey}`);

/**
 * The key may be undefined: ownKeys asks this way for a caller that is not among the devices yet.
 */
export const parcelsFor = (store: Store, userId: string, publicKey: string | undefined) =>
  store.all<Parcel>(
    sql`SELECT epoch, sealed FROM keyParcel WHERE userId = ${userId} AND publicKey = ${publicKey}`,
  );
