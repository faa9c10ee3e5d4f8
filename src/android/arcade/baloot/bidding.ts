/*
 * Takes a Baloot hand from the first bid to the start of play. Up to two rounds of four bids find
 * a buyer, whose contract goes to `completeDeal`; if all pass twice, the cards are dealt afresh.
 * The defenders may then double before play starts. Each step checks phase and turn first, and a
 * refusal hands back the state untouched.
 */
import {
  BALOOT_SUITS,
  type BalootSuit,
  balootNextSeat,
  balootSuitSymbol,
  balootTeamOf,
  buildBalootDeck,
} from '@/android/arcade/baloot/cards';
import { completeDeal, dealFresh, startPlay } from '@/android/arcade/baloot/deal';
import { type BalootBid, type BalootState, logged, turnTo } from '@/android/arcade/baloot/state';
import { numberedSeat, type Seat, type StepResult } from '@/android/arcade/seats';
import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

/** `suit` is the named trump of a round 2 Hokum. */
export function applyBalootBid(
  state: BalootState,
  seat: Seat,
  bid: string,
  suit: string | null | undefined,
  actorName: string,
  now: number = Date.now(),
  rng: Random = Math.random,
): StepResult<BalootState> {
  const refuse = (error: string) => ({ state, error });
  if (state.phase !== 'bid_r1' && state.phase !== 'bid_r2') return refuse('Bidding is closed.');
  if (seat !== state.turnSeat) return refuse('It is not your turn.');
  if (!state.floorCard) return refuse('No floor card.');

  const round = state.phase === 'bid_r1' ? 1 : 2;
  const floorSuit = state.floorCard.suit;
  // Three bids already made in this round make the present one the fourth and last. Bids of round
  // 1 stay in the list, so they are filtered by round.
  const closesRound = state.bids.filter((made) => made.round === round).length === 3;
  const record = (action: BalootBid['action'], trump: BalootSuit | null): BalootState => ({
    ...state,
    bids: [...state.bids, { seat, round, action, suit: trump }],
    turnCount: state.turnCount + 1,
  });

  // Sun buys at once in either round, even over a Hokum that is waiting.
  if (bid === 'sun') {
    return { state: completeDeal(record('sun', null), seat, 'sun', null, actorName, now) };
  }

  if (bid === 'hokum' && round === 2) {
    // The lookup also turns the free text into a known suit; a missing or unknown one finds
    // nothing.
    const trump = BALOOT_SUITS.find((known) => known === suit);
    if (!trump) return refuse('Pick a trump suit.');
    if (trump === floorSuit) return refuse('That suit was passed in Round 1.');
    return { state: completeDeal(record('hokum', trump), seat, 'hokum', trump, actorName, now) };
  }

  if (bid === 'hokum') {
    if (state.pendingHokumSeat !== null) return refuse('Only Sun can override a Hokum bid.');
    if (suit && suit !== floorSuit) return refuse('Round 1 Hokum uses the floor card suit.');
    const waiting = logged(
      { ...record('hokum', floorSuit), pendingHokumSeat: seat },
      [
        '{name} bid HOKUM {suit}',
        '{name}: حكم {suit}',
        { name: actorName, suit: balootSuitSymbol(floorSuit) },
      ],
      seat,
      now,
    );
    // A Hokum in round 1 waits, since those still to bid may take the hand with Sun. From the
    // fourth bidder nobody is left to do so, and the deal is completed at once.
    if (!closesRound) return { state: turnTo(waiting, balootNextSeat(seat), now) };
    return { state: completeDeal(waiting, seat, 'hokum', floorSuit, actorName, now) };
  }

  if (bid !== 'pass') return refuse('Unknown bid.');
  const passed = logged(
    record('pass', null),
    ['{name} passed', '{name}: بس', { name: actorName }],
    seat,
    now,
  );
  if (!closesRound) return { state: turnTo(passed, balootNextSeat(seat), now) };

  const buyer = state.pendingHokumSeat;
  // Compared with null because seat 0 is a valid buyer. If the second bidder said Hokum and the
  // other two pass, the last pass closes the deal for the second, so the buyer is named by seat
  // and not by `actorName`, who passed.
  if (buyer !== null) {
    return { state: completeDeal(passed, buyer, 'hokum', floorSuit, numberedSeat(buyer), now) };
  }
  if (round === 1) {
    const reopened = turnTo({ ...passed, phase: 'bid_r2' }, balootNextSeat(state.dealer), now);
    const line: Pair = ['Round 2 — name any other trump, or Sun', 'الدور الثاني: حكم بنوع ثاني، أو صن'];
    return { state: logged(reopened, line, seat, now) };
  }
  // After eight passes the deal moves on to the next seat, with a newly shuffled deck.
  const dealer = balootNextSeat(state.dealer);
  const dealt = dealFresh(passed, dealer, now, shuffled(buildBalootDeck(), rng));
  const line: Pair = ['Everyone passed — fresh deal', 'الكل قال بس. توزيع جديد'];
  return { state: logged(dealt, line, dealer, now) };
}

/** Any other choice than "double" declines. */
export function applyBalootDouble(
  state: BalootState,
  seat: Seat,
  choice: string,
  actorName: string,
  now: number = Date.now(),
): StepResult<BalootState> {
  if (state.phase !== 'double') return { state, error: 'No double window open.' };
  if (seat !== state.turnSeat) return { state, error: 'It is not your turn.' };
  if (state.buyerTeam === null || balootTeamOf(seat) === state.buyerTeam) {
    return { state, error: 'Only the defenders can double.' };
  }

  const decided = { ...state, turnCount: state.turnCount + 1 };
  if (choice === 'double') {
    const doubled = logged(
      { ...decided, multiplier: 2 },
      ['{name} DOUBLED ×2', '{name}: دبل ×٢', { name: actorName }],
      seat,
      now,
    );
    // One double is enough: play starts without asking the partner.
    return { state: startPlay(doubled, now) };
  }
  const doublePassSeats = [...state.doublePassSeats, seat];
  const declined = logged(
    { ...decided, doublePassSeats },
    ['{name} declined to double', '{name}: بدون دبل', { name: actorName }],
    seat,
    now,
  );
  // The first refusal passes the question to the partner opposite, from seat 1 to seat 3, skipping
  // the buyer's side; the second starts play undoubled.
  if (doublePassSeats.length >= 2) return { state: startPlay(declined, now) };
  return { state: turnTo(declined, (seat + 2) % 4, now) };
}
