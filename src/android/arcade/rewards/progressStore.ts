// The one writer of the player's arcade record. Counts and streaks are the phone's; coins and claims mirror the server.

import { currentAccount, sameAccount } from '@/core/account';
import { type RequestOptions, request } from '@/core/api';
import { storedValue } from '@/core/data/storedValue';
import { serverNow } from '@/core/time/serverNow';
import { type ArcadeProgress, dayKey, EMPTY, onDay, readProgress, recordResult } from '../progress';
import { type CoinClaim, type CoinWallet, ownedBy, withWallet } from './wallet';

export const storedProgress = storedValue<ArcadeProgress>('zemb.arcade.progress.v1', {
  fallback: EMPTY,
  parse: readProgress,
});

const today = () => dayKey(new Date(serverNow()));

/** The record as it stands on a day for whoever is signed in. */
export const progressOn = (day: string, held: ArcadeProgress): ArcadeProgress =>
  onDay(ownedBy(currentAccount() ?? '', held), day);

/** The record as it stands today. Never fails. */
export const loadProgress = async (): Promise<ArcadeProgress> =>
  progressOn(today(), await storedProgress.load());

/** Changes are made in the order in which they were asked for, each on the result of the one before. */
export async function changeProgress(
  change: (held: ArcadeProgress) => ArcadeProgress,
): Promise<ArcadeProgress> {
  await storedProgress.load();
  await storedProgress.update((held) => change(progressOn(today(), held)));
  return storedProgress.get();
}

/** A phone that slept over the end of a match hears of it later, perhaps on another day. */
export function recordGame(
  game: string,
  won: boolean | null,
  wentOn = false,
  endedAt: number = serverNow(),
): void {
  const endedOn = dayKey(new Date(endedAt));
  changeProgress((held) =>
    recordResult(held, game, won, held.lastPlayDay <= endedOn ? endedOn : today(), wentOn),
  ).catch(() => {});
}

let claimsMerged = 0;

async function mergeWallet(path: string, claim?: RequestOptions): Promise<ArcadeProgress | null> {
  const isSameAccount = sameAccount();
  const claimsBefore = claimsMerged;
  const { wallet } = await request<{ wallet?: CoinWallet }>(path, claim);
  if (!wallet || !isSameAccount()) return null;
  if (claim) claimsMerged += 1;
  // A read that a claim has overtaken would put the old balance back.
  else if (claimsMerged !== claimsBefore) return loadProgress();
  return changeProgress((held) => withWallet(held, wallet));
}

/** This and the claims answer the new record, or null when they failed in any way. */
export const syncCoinsFromServer = () => mergeWallet('/api/mobile/arcade/coins').catch(() => null);

async function claim(body: CoinClaim, isClaimed: (held: ArcadeProgress) => boolean) {
  try {
    return await mergeWallet('/api/mobile/arcade/coins/claim', { method: 'POST', body });
  } catch {
    // Only the answer may have been lost, or another device was first: the wallet tells of the claim.
    const held = await syncCoinsFromServer();
    return held && isClaimed(held) ? held : null;
  }
}

export const claimCheckInOnServer = () =>
  claim({ kind: 'checkin' }, ({ lastCheckIn, verifiedRewards }) => lastCheckIn === verifiedRewards?.day);

export const claimChallengeOnServer = (challengeId: string) =>
  claim({ kind: 'challenge', challengeId }, ({ claimed }) => claimed.includes(challengeId));
