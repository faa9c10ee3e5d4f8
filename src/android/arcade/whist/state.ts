import { eventLog, type GameStateCommon, type Seat, type Team, type TeamPair } from '@/android/arcade/seats';
import {
  type WhistBidSuit,
  type WhistCard,
  type WhistPlay,
  type WhistSuit,
  whistSuitSymbol,
} from '@/android/arcade/whist/cards';
import type { Pair } from '@/design/sentence';

export const WHIST_TIMEOUT_MS = 30_000;
export const WHIST_AWAY_STEP_MS = 1_500;
/** The score that wins the match. */
export const WHIST_TARGETS = { classic: 7, bid: 10 } as const;

const EVENTS_KEPT = 10;

export type WhistMode = keyof typeof WHIST_TARGETS;

export interface WhistBid {
  seat: Seat;
  pass: boolean;
  tricks: number | null;
  suit: WhistBidSuit | null;
}

export interface WhistContract {
  seat: Seat;
  tricks: number;
  suit: WhistBidSuit;
}

export interface WhistHandRecap {
  handNumber: number;
  mode: WhistMode;
  trumpSuit: WhistSuit | null;
  contract: WhistContract | null;
  tricksWon: TeamPair;
  /** Null when the hand was scored without a contract. */
  made: boolean | null;
  scoreDelta: TeamPair;
  scoreAfter: TeamPair;
  /** Shown, never scored. */
  honors: TeamPair;
  text: string;
}

/** What every deal starts afresh. */
export interface WhistHand {
  phase: 'bid' | 'play' | 'hand_over' | 'finished';
  dealer: Seat;
  handNumber: number;
  turnSeat: Seat;
  turnDeadlineAt: number | null;
  tricksWon: TeamPair;
  tricksPlayed: number;
  /** Sorted by suit, then high to low. */
  hands: Record<Seat, WhistCard[]>;
  /** Held by the dealer. */
  dealtLastCard: WhistCard | null;
  turnedTrumpCard: WhistCard | null;
  /** Null for no trump, and until bidding has closed. */
  trumpSuit: WhistSuit | null;
  bidHistory: WhistBid[];
  highBid: WhistContract | null;
  contract: WhistContract | null;
  leadSeat: Seat;
  /** A complete trick of four stays until the next card is led. */
  currentTrick: WhistPlay[];
  trickWinnerSeat: Seat | null;
  lastTrick: { plays: WhistPlay[]; winnerSeat: Seat } | null;
  /** Jack to ace of trumps in each team's hands when trump was fixed. */
  handHonors: TeamPair;
  handRecap: WhistHandRecap | null;
}

export interface WhistState extends Omit<GameStateCommon, 'teamMode'>, WhistHand {
  phase: WhistHand['phase'];
  turnDeadlineAt: number | null;
  mode: WhistMode;
  target: number;
  scores: TeamPair;
  winnerTeam: Team | null;
  /** Set by whoever holds the match; carried from hand to hand. */
  voice?: unknown;
}

/** The plays that the next card joins: none when it leads. */
export const openTrick = (state: Pick<WhistState, 'currentTrick'>): WhistPlay[] =>
  state.currentTrick.length < 4 ? state.currentTrick : [];

/** As it stands behind "Team". */
export const teamLetter = (team: Team): Pair => (team === 0 ? ['A', 'أ'] : ['B', 'ب']);

export const bidCalled = ({ tricks, suit }: Pick<WhistContract, 'tricks' | 'suit'>): Pair | string =>
  suit === 'NT' ? ['{tricks} NT', '{tricks} بدون حكم', { tricks }] : `${tricks}${whistSuitSymbol(suit)}`;

export const logged = eventLog<WhistState>(EVENTS_KEPT);

export const turnTo = (state: WhistState, turnSeat: Seat, now: number): WhistState => ({
  ...state,
  turnSeat,
  turnDeadlineAt: now + (state.autoPlaySeats.includes(turnSeat) ? WHIST_AWAY_STEP_MS : WHIST_TIMEOUT_MS),
});
