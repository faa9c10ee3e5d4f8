// The fees of a table: taken when its match starts, and paid out to the last coin when it ends.

import type { Seat } from '@/android/arcade/seats';
import { english } from '@/design/sentence';
import { Refusal } from '../base/refusal';
import type { Store } from '../base/store';
import { addWins } from './ranking';
import { peopleOf, type Sitter, type Table } from './table';
import { changeWallet, walletOf } from './wallet';

export async function requireFee(store: Store, userId: string, fee: number): Promise<void> {
  const { balance } = await walletOf(store, userId);
  if (balance < fee)
    throw new Refusal(
      409,
      english('This table costs {fee} coins, and you have {balance}.', { fee, balance }),
    );
}

export const lacksCoins = (name: string) =>
  new Refusal(409, english('{name} does not have enough coins.', { name }));

export async function takeFees(store: Store, table: Table): Promise<void> {
  for (const { userId, name } of peopleOf(table)) {
    await changeWallet(store, userId, (wallet) => {
      if (wallet.balance < table.entryFee) throw lacksCoins(name);
      wallet.balance -= table.entryFee;
    });
  }
}

export async function returnFees(store: Store, table: Table): Promise<void> {
  for (const { userId } of peopleOf(table)) {
    await changeWallet(store, userId, (wallet) => {
      wallet.balance += table.entryFee;
    });
  }
}

const hasPlayed = ({ hasMoved }: Sitter) => hasMoved === true;

/** Phones that were laid aside have played it alone. Whoever gives up has at least done something. */
export const isUnplayed = (table: Table): boolean =>
  !peopleOf(table).some((person) => hasPlayed(person) || person.hasLeft);

/** Out before their first chance to do anything, as a citizen is whom the first night takes. */
const hadNoChance = ({ couldMove, hasLeft }: Sitter) => !couldMove && !hasLeft;

/** Friends who only sit down, and give up or look on, would let one of them win by the dozen. */
export function isWorthCounting(table: Table, winningSeats: Seat[]): boolean {
  const losers = peopleOf(table).filter(({ seatIndex }) => !winningSeats.includes(seatIndex));
  return losers.some(hasPlayed) || losers.every(hadNoChance);
}

/**
 * The people who won share the fees. Bots neither pay nor collect: after their win, as after a draw or a match that
 * nobody played, those who stayed share them. Who left has not played a match that counts.
 */
export async function payOut(store: Store, table: Table, winningSeats: Seat[]): Promise<void> {
  const people = peopleOf(table);
  const counts = isWorthCounting(table, winningSeats);
  const stayed = people.filter(({ hasLeft }) => !hasLeft);
  if (stayed.length === 0) return returnFees(store, table);
  const winners = people.some(hasPlayed)
    ? stayed.filter(({ seatIndex }) => winningSeats.includes(seatIndex))
    : [];
  const sharing = winners.length > 0 ? winners : stayed;
  const pot = table.entryFee * people.length;
  for (const person of stayed) {
    const place = sharing.indexOf(person);
    const hasWon = counts && winners.includes(person);
    await changeWallet(store, person.userId, (wallet) => {
      // The coins that do not divide go to the first seats, one each.
      if (place >= 0) wallet.balance += Math.ceil((pot - place) / sharing.length);
      if (counts) wallet.challengeProgress.played += 1;
      if (hasWon) wallet.challengeProgress.won += 1;
    });
    if (hasWon) await addWins(store, person.userId, table.game);
  }
}
