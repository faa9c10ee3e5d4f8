import type { OwnDevice } from '@/messages/engine/protocol';
import { clock, DAY } from '../../base/clock';
import { sql } from '../../base/sql';
import type { Store } from '../../base/store';
import { type Caller, WEEK } from './devices';

/** Whoever gets into an account must not be able to shut its owner's devices out before the owner notices. */
const MAY_REMOVE_AFTER = DAY;

export interface Rights {
  /** To start new keys without the old ones. */
  mayBegin: boolean;
  /** Null once it may. */
  canRemoveOthersAt: string | null;
}

/**
 * Once ten tries at the PIN have failed, or a device was removed, somebody else may have the password. Then it takes a
 * code as well, or that nobody has used the account's own devices for a week. A removed device has to sign in anew.
 */
async function isOwner(store: Store, { userId, sessionToken }: Caller, devices: OwnDevice[]) {
  const account = await store.get<{ isGuessed: number; removedAt: string | null }>(sql`SELECT
    EXISTS (SELECT 1 FROM guessedPin WHERE userId = ${userId}) AS isGuessed,
    (SELECT max(createdAt) FROM messageIdentity WHERE userId = ${userId} AND signature IS NOT NULL) AS removedAt`);
  if (!account?.isGuessed && !account?.removedAt) return true;
  const session = await store.get<{ createdAt: string; withCode: number | null }>(
    sql`SELECT createdAt, withCode FROM session WHERE token = ${sessionToken}`,
  );
  if (!session || (account.removedAt && account.removedAt > session.createdAt)) return false;
  return (
    !!session.withCode || devices.every(({ lastSeenAt }) => Date.parse(lastSeenAt) + WEEK <= clock.now())
  );
}

/** What the asking device may do with an account's keys. The app offers by this, and the server refuses by it. */
export async function rightsOf(
  store: Store,
  caller: Caller,
  devices: OwnDevice[],
  hasPin: boolean,
): Promise<Rights> {
  const own = devices.find(({ current }) => current);
  const mayBegin = own ? !own.trialEndsAt : await isOwner(store, caller, devices);
  const isFirst = own === devices[0];
  const removesFrom = own && !isFirst ? new Date(Date.parse(own.addedAt) + MAY_REMOVE_AFTER) : clock.date();
  return {
    mayBegin: !hasPin && mayBegin,
    canRemoveOthersAt: own?.trialEndsAt ?? (removesFrom > clock.date() ? removesFrom.toISOString() : null),
  };
}
