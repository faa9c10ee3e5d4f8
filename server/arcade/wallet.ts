// Coins. They come from the welcome, the daily check-in and the challenges; tables only pass them on.
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { CHALLENGES, CHECK_IN_REWARDS } from '@/android/arcade/progress';
import type { CoinClaim, CoinWallet } from '@/android/arcade/rewards/wallet';
import { utcDay } from '@/core/time/dates';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';

/** `played`, `won` and `claimed` are those of `day`. */
export const tables = `
  CREATE TABLE wallet (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    balance INTEGER NOT NULL CHECK (balance >= 0),
    checkInDays INTEGER NOT NULL,
    lastCheckInDay TEXT,
    day TEXT NOT NULL,
    played INTEGER NOT NULL,
    won INTEGER NOT NULL,
    claimed TEXT NOT NULL
  ) WITHOUT ROWID;
`;

/** A new table costs a fee unless its host chooses otherwise, so nobody begins with nothing. */
export const WELCOME_COINS = 500;

/**
 * The wallet as the app gets it, with today's counts, by which challenges are judged.
 */
interface Wallet extends CoinWallet {
  challengeProgress: { played: number; won: number };
}

/**
 * A row as it was last written. Its `day` may be long past, and `claimed` is a JSON list of
 * challenge ids.
 */
interface Row {
  balance: number;
  checkInDays: number;
  lastCheckInDay: string | null;
  day: string;
  played: number;
  won: number;
  claimed: string;
}

/** Days are those of UTC, as in the app. A missed day does not end a run of check-ins; its seventh does. */
export async function walletOf(store: Store, userId: string): Promise<Wallet> {
  // Without a row the defaults make a full wallet with the welcome coins. Reading stores nothing;
  // the first change does.
  const row = await store.get<Row>(sql`SELECT * FROM wallet WHERE userId = ${userId}`);
  const { balance = WELCOME_COINS, checkInDays = 0, lastCheckInDay = null } = row ?? {};
  const todayKey = utcDay(clock.now());
  // Counts of another day are passed over here, so no job has to clear them at midnight. The
  // balance and the run of check-ins are kept.
  const { played = 0, won = 0, claimed = '[]' } = row?.day === todayKey ? row : {};
  // On the day of the last reward the full count still shows; from the next day on it reads 0 and
  // a new run can begin.
  const runIsOver = checkInDays >= CHECK_IN_REWARDS.length && lastCheckInDay !== todayKey;
  return {
    balance,
    checkInDays: runIsOver ? 0 : checkInDays,
    lastCheckInDay,
    claimedChallengesToday: JSON.parse(claimed),
    challengeProgress: { played, won },
    todayKey,
    pendingMigration: false,
  };
}

/** An account that was deleted during a match has no wallet to change, and gets none. */
export function changeWallet(store: Store, userId: string, change: (wallet: Wallet) => void) {
  // Reading, changing and writing are one transaction, so a change is made to the wallet as it
  // stands. If `change` throws, nothing has been written yet. It is not awaited, so it has to do
  // its work synchronously.
  return store.transaction(async () => {
    const wallet = await walletOf(store, userId);
    change(wallet);
    const { played, won } = wallet.challengeProgress;
    // The whole row is replaced, so every column has to be given. Selecting from `user` yields no
    // row for a deleted account, and then nothing is inserted. A balance below zero still fails
    // the table's CHECK, which REPLACE does not get round.
    await store.run(sql`INSERT OR REPLACE INTO wallet
      (userId, balance, checkInDays, lastCheckInDay, day, played, won, claimed)
      SELECT id, ${wallet.balance}, ${wallet.checkInDays}, ${wallet.lastCheckInDay}, ${wallet.todayKey}, ${played},
        ${won}, ${JSON.stringify(wallet.claimedChallengesToday)}
      FROM user WHERE id = ${userId}`);
    return wallet;
  });
}

/**
 * `checkInDays` is the index of the next reward: at 0 the first one is paid and the count becomes
 * 1. The index stays within the list because `walletOf` sets a finished run to 0 on any day but
 * that of its last check-in, and on that day the first line refuses.
 */
function checkIn(wallet: Wallet) {
  if (wallet.lastCheckInDay === wallet.todayKey) throw new Refusal(409, 'You have already checked in today.');
  wallet.balance += CHECK_IN_REWARDS[wallet.checkInDays];
  wallet.checkInDays += 1;
  wallet.lastCheckInDay = wallet.todayKey;
}

function claimChallenge(wallet: Wallet, id: string) {
  const challenge = CHALLENGES.find((each) => each.id === id);
  if (!challenge) throw new Refusal(400, 'There is no such challenge.');
  if (wallet.claimedChallengesToday.includes(id))
    throw new Refusal(409, 'You have already claimed this today.');
  // Anything but `wins` is measured by matches played. With a target of 3, a count of 2 is refused
  // and 3 is enough.
  const done = wallet.challengeProgress[challenge.of === 'wins' ? 'won' : 'played'];
  if (done < challenge.target) throw new Refusal(409, 'This challenge is not complete yet.');
  wallet.balance += challenge.reward;
  // Stored together with the coins, and this is what refuses a second claim until the day changes.
  wallet.claimedChallengesToday.push(id);
}

const claim = schemaOf<CoinClaim>()(
  z.discriminatedUnion('kind', [
    z.object({ kind: z.literal('checkin') }),
    z.object({ kind: z.literal('challenge'), challengeId: z.string().max(40) }),
  ]),
);

export function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/mobile/arcade/coins', async ({ viewer }) => ({ wallet: await walletOf(store, viewer.id) }));

  app.post('/api/mobile/arcade/coins/claim', async ({ viewer, body }) => {
    const asked = read(claim, body);
    // A refusal thrown in here leaves the transaction before the wallet is written, so a refused
    // claim costs and pays nothing.
    const wallet = await changeWallet(store, viewer.id, (held) =>
      asked.kind === 'checkin' ? checkIn(held) : claimChallenge(held, asked.challengeId),
    );
    return { wallet };
  });
}
