import { english } from '@/design/sentence';
import type { Holder, NewBackup, OpenedBackup, PinLock } from '@/messages/engine/protocol';
import { clock, MINUTE } from '../../base/clock';
import { notFound, Refusal } from '../../base/refusal';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { isSameSecret } from '../../base/viewer';
import { dropHolder, hashOf, keepHolder, parcelsFor, requireVouch } from './holders';

const PAUSE_FROM = 5;
const DELETE_AT = 10;
const PAUSE_MINUTES = 15;

type Backup = Holder &
  Omit<PinLock, 'proof'> & { proofHash: string; wrongTries: number; pausedUntil: string | null };

export const backupOf = (store: Store, userId: string) =>
  store.get<Backup>(
    sql`SELECT * FROM keyBackup JOIN keyHolder USING (userId, publicKey) WHERE userId = ${userId}`,
  );

async function countWrongTry(store: Store, userId: string, backup: Backup): Promise<Refusal> {
  const tries = backup.wrongTries + 1;
  if (tries >= DELETE_AT) {
    await dropHolder(store, userId, backup.publicKey);
    return new Refusal(
      410,
      'That was the tenth wrong PIN. Your message backup has been deleted. Devices that are already unlocked can still read your messages.',
    );
  }
  const pausedUntil = tries >= PAUSE_FROM ? new Date(clock.now() + PAUSE_MINUTES * MINUTE) : null;
  await store.run(
    sql`UPDATE keyBackup SET wrongTries = ${tries}, pausedUntil = ${pausedUntil} WHERE userId = ${userId}`,
  );
  const values = { left: DELETE_AT - tries, minutes: PAUSE_MINUTES };
  if (!pausedUntil)
    return new Refusal(
      403,
      english('That PIN is not right. {left} tries left before your backup is deleted.', values),
    );
  const paused =
    values.left === 1
      ? 'That PIN is not right. 1 try left before your backup is deleted. Try again in {minutes} minutes.'
      : 'That PIN is not right. {left} tries left before your backup is deleted. Try again in {minutes} minutes.';
  return new Refusal(403, english(paused, values));
}

/** Runs `work` for a right proof. A refusal leaves the transaction as its answer: thrown, it would undo the count. */
async function withProof<T>(
  store: Store,
  userId: string,
  proof: string,
  work: (backup: Backup) => Promise<T>,
) {
  const answer = await store.transaction(async () => {
    const backup = await backupOf(store, userId);
    if (!backup) throw notFound('This account has no Message PIN.');
    const wait = backup.pausedUntil ? Math.ceil((Date.parse(backup.pausedUntil) - clock.now()) / MINUTE) : 0;
    if (wait > 0) {
      const pause =
        wait === 1
          ? 'Too many wrong tries. Try again in 1 minute.'
          : 'Too many wrong tries. Try again in {minutes} minutes.';
      throw new Refusal(429, english(pause, { minutes: wait }));
    }
    if (!isSameSecret(hashOf(proof), backup.proofHash)) return countWrongTry(store, userId, backup);
    await store.run(sql`UPDATE keyBackup SET wrongTries = 0, pausedUntil = NULL WHERE userId = ${userId}`);
    return work(backup);
  });
  if (answer instanceof Refusal) throw answer;
  return answer;
}

export const openBackup = (store: Store, userId: string, proof: string): Promise<OpenedBackup> =>
  withProof(store, userId, proof, async ({ half, sealedKey, publicKey }) => ({
    half,
    sealedKey,
    parcels: await parcelsFor(store, userId, publicKey),
  }));

export async function addBackup(store: Store, userId: string, backup: NewBackup): Promise<void> {
  const { publicKey, salt, cost, proof, half, sealedKey } = backup;
  await keepHolder(store, userId, backup, backup.parcels);
  await store.run(sql`INSERT INTO keyBackup (userId, publicKey, salt, cost, proofHash, half, sealedKey)
    VALUES (${userId}, ${publicKey}, ${salt}, ${cost}, ${hashOf(proof)}, ${half}, ${sealedKey})`);
}

/** Sets the first PIN, or with a proof of the present one puts another in its place. */
export function setBackup(store: Store, userId: string, backup: NewBackup): Promise<void> {
  const put = async (replaced?: Backup) => {
    if (replaced) await dropHolder(store, userId, replaced.publicKey);
    if (await backupOf(store, userId)) throw new Refusal(409, 'This account already has a Message PIN.');
    await requireVouch(store, userId, backup);
    await addBackup(store, userId, backup);
  };
  return backup.oldProof ? withProof(store, userId, backup.oldProof, put) : store.transaction(put);
}
