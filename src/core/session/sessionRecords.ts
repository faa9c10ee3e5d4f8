import { createQueue } from '@/platform/queue';
import { deleteItem, setItem } from '@/platform/storage/secureStore';
import { storedRecord } from '@/platform/storage/storedRecord';
import { sessionFingerprint } from '@/platform/zembNative/sessionMark';
import { noWayThrough } from '../failure';
import { ORIGIN } from '../mediaUrls';

/** The key of the last verified user. Other tabs hear of its changes. */
export const VERIFIED = 'zemb.session.verified';
const OWED = 'zemb.session.sign-out-owed';

/** A sign-out that the server has not confirmed: its cookie session may live on. */
export interface OwedSignOut {
  userId: string | null;
  session: string | null;
}

/** Tells one cookie session from the next; null without one. */
export const fingerprint = () => sessionFingerprint(ORIGIN);

const NO_COOKIES =
  'This browser keeps no cookies of Zemb, and without them you cannot be logged in. Allow them for this site, then log in.';

/** Why nobody is in, though the server has just begun a session. */
export const notTakenUp = (): Error => (fingerprint() ? noWayThrough() : new Error(NO_COOKIES));

/** What the device keeps of a session, for the time until the server has answered. */
export function createSessionRecords() {
  // A read never finds a record older than the last write.
  const inTurn = createQueue();

  /** What a device refuses to write holds until the app ends. */
  const unwritten = new Map<string, object | null>();

  function keep(key: string, record: object | null): void {
    inTurn(async () => {
      unwritten.set(key, record);
      await (record ? setItem(key, JSON.stringify(record)) : deleteItem(key));
      unwritten.delete(key);
    }).catch(() => {});
  }

  const read = <T extends object>(key: string) =>
    inTurn(async () => (unwritten.has(key) ? (unwritten.get(key) as T | null) : storedRecord<T>(key))).catch(
      () => null,
    );

  const owe = (owed: OwedSignOut | null) => keep(OWED, owed);
  const lastOwed = () => read<OwedSignOut>(OWED);

  return {
    remember(userId: string | null): void {
      const session = userId ? fingerprint() : null;
      keep(VERIFIED, session ? { userId, session } : null);
    },

    async rememberedUser(): Promise<string | null> {
      const record = await read<{ userId?: string; session?: string }>(VERIFIED);
      return record?.userId && record.session === fingerprint() ? record.userId : null;
    },

    owe,
    lastOwed,

    /** The sign-out that is still to be settled. */
    async owedSignOut(): Promise<OwedSignOut | null> {
      const owed = await lastOwed();
      const session = fingerprint();
      if (!owed || session === null || session === owed.session) return owed;
      // Another session has taken the place of the one to end: somebody signed in since.
      owe(null);
      return null;
    },
  };
}
