/*
 * Builds the state of a match and of each hand within it. createInitialBalootState makes the
 * fields that last for the whole match and passes them to dealFresh, which adds the fields of one
 * hand and opens the bidding. Once a call has won, completeDeal hands out the rest of the deck,
 * then goes straight to startPlay in Sun or to the doubling phase in Hokum.
 */
import {
  type BalootCard,
  type BalootMode,
  type BalootSuit,
  balootNextSeat,
  balootSeatOrder,
  balootSuitSymbol,
  balootTeamOf,
  buildBalootDeck,
} from '@/android/arcade/baloot/cards';
import { detectBalootProjects } from '@/android/arcade/baloot/projects';
import {
  BALOOT_TIMEOUT_MS,
  BALOOT_WINNING_SCORE,
  type BalootHand,
  type BalootProject,
  type BalootState,
  logged,
  turnTo,
} from '@/android/arcade/baloot/state';
import { inWords, type Seat, type TeamPair } from '@/android/arcade/seats';
import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

const STARTED: Pair = ['Baloot match started — first to 152', 'بدت الصكة، لين ١٥٢'];

export interface BalootOptions {
  dealer?: Seat;
  winningScore?: number;
  /** A card order to deal from instead of a fresh shuffle. */
  deck?: BalootCard[];
  rng?: Random;
}

/** The seats are always 0 to 3; the first argument keeps the call alike in every game. */
export function createInitialBalootState(
  _seats: Seat[],
  now: number = Date.now(),
  options: BalootOptions = {},
): BalootState {
  // With dealer 3 the first seat to decide is 0, as (3 + 1) % 4.
  const dealer = options.dealer ?? 3;
  // These fields outlast a hand. Whatever belongs to one hand is set in dealFresh, so a new deal
  // cannot carry it over.
  const match = {
    activeSeats: [0, 1, 2, 3],
    teamMode: true,
    turnCount: 0,
    winnerSeat: null,
    winnerTeam: null,
    events: [{ ...inWords(STARTED), seat: dealer, at: now }],
    autoPlaySeats: [],
    forfeitedSeats: [],
    handNumber: 1,
    scores: [0, 0] as TeamPair,
    winningScore: options.winningScore ?? BALOOT_WINNING_SCORE,
    lastHandResult: null,
  };
  return dealFresh(match, dealer, now, options.deck ?? shuffled(buildBalootDeck(), options.rng));
}

/** Five cards to each seat and one on the floor: a new hand of the given match. */
export function dealFresh(
  match: Omit<BalootState, keyof BalootHand>,
  dealer: Seat,
  now: number,
  deck: BalootCard[] = shuffled(buildBalootDeck()),
): BalootState {
  const hands: Record<Seat, BalootCard[]> = {};
  balootSeatOrder(dealer).forEach((seat, place) => {
    // Places 0 to 3 take cards 0 to 19 in blocks of five; card 20 goes to the floor and 21 to 31
    // to the kitty. A deck given in the options must be laid out in this order.
    hands[seat] = deck.slice(place * 5, place * 5 + 5);
  });
  const firstSeat = balootNextSeat(dealer);
  return {
    ...match,
    phase: 'bid_r1',
    dealer,
    turnSeat: firstSeat,
    turnDeadlineAt: now + BALOOT_TIMEOUT_MS,
    hands,
    kitty: deck.slice(21),
    floorCard: deck[20] ?? null,
    bids: [],
    pendingHokumSeat: null,
    mode: null,
    trumpSuit: null,
    buyerSeat: null,
    buyerTeam: null,
    multiplier: 1,
    doublePassSeats: [],
    leadSeat: firstSeat,
    currentTrick: [],
    tricks: [],
    tricksWon: [0, 0],
    trickRaw: [0, 0],
    projects: {},
    projectDeclarations: { 0: null, 1: null, 2: null, 3: null },
    projectsResolved: false,
    projectWinnerTeam: null,
    balootSeat: null,
    balootAnnounced: false,
  };
}

/** The hand is bought: the buyer takes the floor card and everybody is filled up to eight. */
export function completeDeal(
  state: BalootState,
  buyerSeat: Seat,
  mode: BalootMode,
  trumpSuit: BalootSuit | null,
  actorName: string,
  now: number,
): BalootState {
  // Copied because splice below removes cards, and the given state must keep its own kitty.
  const kitty = [...state.kitty];
  const hands: Record<Seat, BalootCard[]> = {};
  const projects: Record<Seat, BalootProject[]> = {};
  // The order matters: each seat takes its cards off the front of the same kitty.
  for (const seat of balootSeatOrder(state.dealer)) {
    const floor = seat === buyerSeat && state.floorCard ? [state.floorCard] : [];
    // The buyer gets 5 + 1 + 2 and the others 5 + 3, eight each. That takes 2 + 3 × 3 = 11 cards,
    // exactly the kitty.
    hands[seat] = [...state.hands[seat], ...floor, ...kitty.splice(0, seat === buyerSeat ? 2 : 3)];
    // Projects are looked for only now, as they are judged on the filled-up hand and the mode just
    // bought.
    projects[seat] = detectBalootProjects(hands[seat], mode, trumpSuit, seat);
  }
  const holdsBaloot = (seat: Seat) => projects[seat].some((project) => project.type === 'baloot');

  const contract: Pair =
    mode === 'hokum' && trumpSuit
      ? ['HOKUM {suit}', 'حكم {suit}', { suit: balootSuitSymbol(trumpSuit) }]
      : ['SUN', 'صن'];
  const bought = logged(
    {
      ...state,
      hands,
      kitty,
      projects,
      mode,
      trumpSuit,
      buyerSeat,
      buyerTeam: balootTeamOf(buyerSeat),
      pendingHokumSeat: null,
      balootSeat: state.activeSeats.find(holdsBaloot) ?? null,
    },
    ['{name} bought {contract}', 'المشتري {name}: {contract}', { name: actorName, contract }],
    buyerSeat,
    now,
  );
  // Sun skips the doubling phase. In Hokum the seat after the buyer, an opponent, is asked first.
  if (mode === 'sun') return startPlay(bought, now);
  return turnTo({ ...bought, phase: 'double', doublePassSeats: [] }, balootNextSeat(buyerSeat), now);
}

/** The seat after the dealer leads, whoever bought. */
export function startPlay(state: BalootState, now: number): BalootState {
  const leadSeat = balootNextSeat(state.dealer);
  return turnTo({ ...state, phase: 'play', leadSeat, currentTrick: [] }, leadSeat, now);
}
