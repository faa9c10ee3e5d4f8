import { type ArcadeProgress, EMPTY } from '../progress';

export type CoinClaim = { kind: 'checkin' } | { kind: 'challenge'; challengeId: string };

/** The coins and claims of an account, as the server keeps them. Its days are UTC dates. */
export interface CoinWallet {
  balance: number;
  /** Days in the current check-in run, 0 to 7. */
  checkInDays: number;
  lastCheckInDay: string | null;
  claimedChallengesToday: string[];
  /** While true nothing can be claimed. */
  pendingMigration: boolean;
  todayKey: string;
  /** Today's finished online tables. */
  challengeProgress?: { played?: number; won?: number };
}

/** The record as an account may see it. Until the server has told of its wallet, it has none. */
export function ownedBy(owner: string, progress: ArcadeProgress): ArcadeProgress {
  if (progress.owner === owner) return progress;
  const { coins, checkIns, lastCheckIn, claimed } = EMPTY;
  return { ...progress, owner, coins, checkIns, lastCheckIn, claimed, verifiedRewards: undefined };
}

/** The record with everything of coin value taken from the wallet. */
export function withWallet(progress: ArcadeProgress, wallet: CoinWallet): ArcadeProgress {
  const { played = 0, won = 0 } = wallet.challengeProgress ?? {};
  return {
    ...progress,
    coins: wallet.balance,
    checkIns: wallet.checkInDays,
    lastCheckIn: wallet.lastCheckInDay ?? '',
    claimed: wallet.claimedChallengesToday,
    verifiedRewards: wallet.pendingMigration ? undefined : { day: wallet.todayKey, played, wins: won },
  };
}
