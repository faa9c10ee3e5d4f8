/*
 * Runs the bidding of a whist hand and settles what is played after it. Each accepted bid or pass
 * is added to the history and the log, and the turn moves on until four entries are there. Then
 * the highest bid becomes the contract, or, if nobody bid, a turned card gives the trump, and the
 * phase changes to play. States are copied, so a refusal hands back the very state it was given.
 */
import type { Seat, StepResult } from '@/android/arcade/seats';
import {
  WHIST_BID_SUITS,
  type WhistBidSuit,
  type WhistSuit,
  whistNextSeat,
  whistSuitSymbol,
} from '@/android/arcade/whist/cards';
import { countHonors } from '@/android/arcade/whist/deal';
import { bidCalled, logged, turnTo, type WhistContract, type WhistState } from '@/android/arcade/whist/state';
import type { Pair } from '@/design/sentence';

export type WhistBidChoice = 'pass' | Pick<WhistContract, 'tricks' | 'suit'>;

/** More tricks beat fewer; between equals the suit decides. */
export const bidStrength = (tricks: number, suit: WhistBidSuit): number =>
  tricks * 10 + WHIST_BID_SUITS.indexOf(suit);

/** One round, one bid for each seat, from the dealer's left. */
export function applyWhistBid(
  state: WhistState,
  seat: Seat,
  bid: WhistBidChoice,
  actorName: string,
  now: number = Date.now(),
): StepResult<WhistState> {
  const refuse = (error: string) => ({ state, error });
  if (state.phase !== 'bid') return refuse('Bidding is closed.');
  if (seat !== state.turnSeat) return refuse('It is not your turn.');

  let next: WhistState = { ...state, turnCount: state.turnCount + 1 };
  if (bid === 'pass') {
    next.bidHistory = [...state.bidHistory, { seat, pass: true, tricks: null, suit: null }];
    next = logged(next, ['{name} passed', '{name}: باس', { name: actorName }], seat, now);
  } else {
    const { tricks, suit } = bid;
    if (!Number.isInteger(tricks) || tricks < 7 || tricks > 13) return refuse('Bid 7 to 13 tricks.');
    if (!WHIST_BID_SUITS.includes(suit)) return refuse('Pick a suit or No Trump.');
    const { highBid } = state;
    // An equal bid is refused too. With the suits counted from 0, 7 tricks in the second one make
    // 71 and beat 7 in the first, 70, but lose to 8 in the first, 80.
    if (highBid && bidStrength(tricks, suit) <= bidStrength(highBid.tricks, highBid.suit)) {
      return refuse('Bid must be higher than the current bid.');
    }
    next.bidHistory = [...state.bidHistory, { seat, pass: false, tricks, suit }];
    // Needs no comparison later: a bid gets here only by beating the one before, so the last
    // stored is the highest.
    next.highBid = { seat, tricks, suit };
    next = logged(
      next,
      ['{name} bid {bid}', '{name}: مزايدة {bid}', { name: actorName, bid: bidCalled(bid) }],
      seat,
      now,
    );
  }
  // Passes count as entries: pass, 8, pass, 9 closes with the 9 as contract.
  const closed = next.bidHistory.length === 4;
  return { state: closed ? closeBidding(next, now) : turnTo(next, whistNextSeat(seat), now) };
}

function openingLine(contract: WhistContract | null, trumpSuit: WhistSuit | null): Pair {
  const suit = trumpSuit ? whistSuitSymbol(trumpSuit) : '';
  if (!contract) {
    return ['All passed — Classic hand, trump {suit}', 'الكل قال باس. جولة كلاسيك، والحكم {suit}', { suit }];
  }
  const bid = bidCalled(contract);
  return trumpSuit
    ? ['Contract {bid} — trump {suit}', 'العقد {bid}، والحكم {suit}', { bid, suit }]
    : ['Contract {bid} — NO TRUMP', 'العقد {bid}', { bid }];
}

function closeBidding(state: WhistState, now: number): WhistState {
  const contract = state.highBid;
  // Nobody bid: the hand is played as a classic one with the dealer's card turned up.
  const turned = contract ? null : (state.dealtLastCard ?? state.hands[state.dealer][0] ?? null);
  const bidSuit = contract && contract.suit !== 'NT' ? contract.suit : null;
  // At most one of the two is set, as a contract leaves no turned card. After a No Trump bid both
  // are null, and so is the trump.
  const trumpSuit = turned?.suit ?? bidSuit;
  const leadSeat = contract?.seat ?? whistNextSeat(state.dealer);
  // The honors are counted here because the trump is now known and no card has left the hands yet.
  const playing: WhistState = {
    ...state,
    phase: 'play',
    contract,
    trumpSuit,
    turnedTrumpCard: turned,
    handHonors: countHonors(state.hands, trumpSuit),
    leadSeat,
  };

  return logged(turnTo(playing, leadSeat, now), openingLine(contract, trumpSuit), leadSeat, now);
}
