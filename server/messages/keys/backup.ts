/*
 * Keeps the one PIN backup of an account: sets it, replaces it, opens it and counts wrong PINs
 * against it. Whatever needs the PIN goes through withProof, which checks the pause, compares the
 * proof's hash and only then runs the work in the same transaction. Wrong proofs add up in the
 * keyBackup row until a pause, and at last the backup's deletion. A backup may also be on trial,
 * which ends when it and a device vouch for each other.
 */
import { english } from '@/design/sentence';
import {
  type Holder,
  type NewBackup,
  type NewDevice,
  type OpenedBackup,
  type PinLock,
  WRONG_PIN,
} from '@/messages/engine/protocol';
import { sendLetter } from '../../account/letters';
import { countGuess } from '../../account/tries';
import { clock, MINUTE } from '../../base/clock';
import type { House } from '../../base/house';
import { notFound, Refusal } from '../../base/refusal';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { isSameSecret } from '../../base/viewer';
import { addDevice, type Caller, devicesOf, runningTrial } from './devices';
import { dropHolder, hashOf, keepHolder, keysChanged, parcelsFor, requireVouch } from './holders';

/**
 * The fifth wrong try in a row starts the first pause, each later one another, and the tenth
 * deletes the backup instead. A right PIN sets the count back to 0.
 */
const PAUSE_FROM = 5;
const DELETE_AT = 10;
const PAUSE_MINUTES = 15;

type Backup = Holder &
  Omit<PinLock, 'proof'> & {
    /**
     * Only the hash is stored, so the row alone does not give the proof that opens the backup.
     */
    proofHash: string;
    wrongTries: number;
    pausedUntil: string | null;
    /** Set while only devices on trial have typed the PIN. */
    trialEndsAt: string | null;
  };

/**
 * Gives a backup only while its keyHolder row exists too, because of the join. A trial that has
 * run out reads as null, though the column still holds its date.
 */
export const backupOf = (store: Store, userId: string) =>
  store.get<Backup>(
    sql`SELECT publicKey, vouch, salt, cost, proofHash, half, sealedKey, wrongTries, pausedUntil, ${runningTrial()}
      FROM keyBackup JOIN keyHolder USING (userId, publicKey) WHERE userId = ${userId}`,
  );

/** Who tries a PIN, and the name under which they reach the server. */
export interface Asker {
  userId: string;
  /**
   * Used for the link in the letter only where the house has no publicOrigin.
   */
  origin: string;
}

async function tellOfLoss(house: House, { userId, origin }: Asker): Promise<void> {
  const owner = await house.store.get<{ email: string }>(sql`SELECT email FROM user WHERE id = ${userId}`);
  await sendLetter(house, {
    to: owner!.email,
    subject: [
      'Ten wrong PINs have deleted your message backup',
      'حُذفت نسخة رسائلك بعد عشر محاولات خاطئة للرمز',
    ],
    secret: new URL('/settings/message-pin', house.publicOrigin ?? origin).href,
    advice: [
      'A device that still reads your messages can set a new PIN there. If this was not you, somebody is signed in to your account: change your password.',
      'يمكنك تعيين رمز جديد هناك من جهاز ما زال يقرأ رسائلك. إذا لم تكن أنت، فقد دخل أحد إلى حسابك: غيّر كلمة مرورك.',
    ],
  });
}

/**
 * Returns the refusal and does not throw it, so that withProof can commit the new count first.
 */
async function countWrongTry(house: House, asker: Asker, backup: Backup, proof: string): Promise<Refusal> {
  const { store } = house;
  const { userId } = asker;
  // The same wrong proof sent again may bring no count, and then the stored tally stands: a
  // request repeated by the phone costs one try, not two.
  const counted = countGuess(house, `pin ${userId}`, proof, () => 1);
  const tries = backup.wrongTries + (counted ?? 0);
  if (tries >= DELETE_AT) {
    // Takes the keyBackup row along, so there is no count left to update and the method ends here.
    await dropHolder(store, userId, backup.publicKey);
    await store.run(sql`INSERT OR IGNORE INTO guessedPin (userId) VALUES (${userId})`);
    // Waits for the commit, so no letter tells of a deletion that was undone.
    store.afterCommit(() => tellOfLoss(house, asker));
    return new Refusal(
      410,
      'That was the tenth wrong PIN. Your message backup has been deleted. Devices that are already unlocked can still read your messages.',
    );
  }
  // With 4 wrong tries there is no pause and 6 are left; the fifth pauses for 15 minutes with 5
  // left.
  const pausedUntil = tries >= PAUSE_FROM ? new Date(clock.now() + PAUSE_MINUTES * MINUTE) : null;
  await store.run(
    sql`UPDATE keyBackup SET wrongTries = ${tries}, pausedUntil = ${pausedUntil} WHERE userId = ${userId}`,
  );
  const values = { left: DELETE_AT - tries, minutes: PAUSE_MINUTES };
  if (!pausedUntil)
    return new Refusal(
      403,
      english('That PIN is not right. {left} tries left before your backup is deleted.', values),
      WRONG_PIN,
    );
  const paused =
    values.left === 1
      ? 'That PIN is not right. 1 try left before your backup is deleted. Try again in {minutes} minutes.'
      : 'That PIN is not right. {left} tries left before your backup is deleted. Try again in {minutes} minutes.';
  return new Refusal(403, english(paused, values), WRONG_PIN);
}

/** Runs `work` for a right proof. A refusal leaves the transaction as its answer: thrown, it would undo the count. */
async function withProof<T>(house: House, asker: Asker, proof: string, work: (backup: Backup) => Promise<T>) {
  const { store } = house;
  const { userId } = asker;
  const answer = await store.transaction(async () => {
    const backup = await backupOf(store, userId);
    if (!backup) throw notFound('This account has no Message PIN.');
    // Rounded up to whole minutes: 20 seconds still to go count as 1 minute, and a pause that ends
    // this very moment as 0, which lets the try through.
    const wait = backup.pausedUntil ? Math.ceil((Date.parse(backup.pausedUntil) - clock.now()) / MINUTE) : 0;
    if (wait > 0) {
      const pause =
        wait === 1
          ? 'Too many wrong tries. Try again in 1 minute.'
          : 'Too many wrong tries. Try again in {minutes} minutes.';
      // Thrown before the proof is looked at, so during a pause even the right PIN is refused and
      // a wrong one is not counted.
      throw new Refusal(429, english(pause, { minutes: wait }));
    }
    if (!isSameSecret(hashOf(proof), backup.proofHash)) return countWrongTry(house, asker, backup, proof);
    // If the work throws afterwards, this is undone with the rest and the old count stands again.
    await store.run(sql`UPDATE keyBackup SET wrongTries = 0, pausedUntil = NULL WHERE userId = ${userId}`);
    return work(backup);
  });
  // The transaction is over by now and the count of the wrong try is kept.
  if (answer instanceof Refusal) throw answer;
  return answer;
}

/**
 * Hands out `half` and `sealedKey` only for a right proof; ownKeys tells a device about the backup
 * without these two.
 */
export const openBackup = (house: House, asker: Asker, proof: string): Promise<OpenedBackup> =>
  withProof(house, asker, proof, async ({ half, sealedKey, publicKey }) => ({
    half,
    sealedKey,
    parcels: await parcelsFor(house.store, asker.userId, publicKey),
  }));

/** Takes in a device that holds the newest keys. It and the PIN that it proves end each other's trial. */
export function admitDevice(
  house: House,
  caller: Caller & Asker,
  { proof, ...device }: NewDevice,
): Promise<void> {
  const { store } = house;
  const { userId } = caller;
  async function admit(proven?: Backup) {
    await requireVouch(store, userId, device);
    await addDevice(store, caller, device);
    const own = (await devicesOf(store, caller)).find(({ current }) => current);
    // At least one side must be past its trial to clear the other. An old device that types a new
    // PIN ends the PIN's trial, and a new device that types an established PIN ends its own; two
    // newcomers prove nothing to each other.
    if (!proven || !own || (own.trialEndsAt && proven.trialEndsAt)) return;
    await store.batch([
      sql`UPDATE keyBackup SET trialEndsAt = NULL WHERE userId = ${userId}`,
      sql`UPDATE messageDevice SET trialEndsAt = NULL
        WHERE userId = ${userId} AND publicKey = ${own.publicKey}`,
    ]);
  }
  return proof ? withProof(house, caller, proof, admit) : store.transaction(admit);
}

export async function addBackup(
  store: Store,
  userId: string,
  backup: NewBackup,
  trialEndsAt: string | null = null,
): Promise<void> {
  const { publicKey, salt, cost, proof, half, sealedKey } = backup;
  // Goes first, for backupOf finds a backup only together with its holder.
  await keepHolder(store, userId, backup, backup.parcels);
  await store.run(sql`INSERT INTO keyBackup (userId, publicKey, salt, cost, proofHash, half, sealedKey, trialEndsAt)
    VALUES (${userId}, ${publicKey}, ${salt}, ${cost}, ${hashOf(proof)}, ${half}, ${sealedKey}, ${trialEndsAt})`);
}

/** Sets the first PIN, or with a proof of the present one puts another in its place. */
export async function setBackup(house: House, caller: Caller & Asker, backup: NewBackup): Promise<void> {
  const { store } = house;
  const { userId } = caller;
  // Looked up before the old proof is checked: after a change that went through, the repeated
  // request carries the replaced PIN's proof, which would count as a wrong try.
  const held = await store.transaction(() => backupOf(store, userId));
  // A phone sends it again by itself when its line died before the answer.
  if (held?.publicKey === backup.publicKey) return;
  async function put(replaced?: Backup) {
    // Must come before the check below, which would otherwise find the backup being replaced and
    // refuse.
    if (replaced) await dropHolder(store, userId, replaced.publicKey);
    if (await backupOf(store, userId)) throw new Refusal(409, 'This account already has a Message PIN.');
    await requireVouch(store, userId, backup);
    const own = (await devicesOf(store, caller)).find(({ current }) => current);
    if (!own) throw keysChanged();
    // Replacing an established PIN gives an established one. Otherwise the new PIN takes over the
    // trial of the device that sets it, and has none if that device has none.
    const isKnown = replaced && !replaced.trialEndsAt;
    await addBackup(store, userId, backup, isKnown ? null : own.trialEndsAt);
  }
  return backup.oldProof ? withProof(house, caller, backup.oldProof, put) : store.transaction(put);
}
