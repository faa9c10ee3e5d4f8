import type { BalootCard, BalootMode, BalootSuit } from '@/android/arcade/baloot/cards';
import { eventLog, type GameStateCommon, type Seat, type Team, type TeamPair } from '@/android/arcade/seats';

export const BALOOT_TIMEOUT_MS = 30_000;
export const BALOOT_WINNING_SCORE = 152;

const EVENTS_KEPT = 10;

export interface BalootBid {
  seat: Seat;
  round: 1 | 2;
  action: 'hokum' | 'sun' | 'pass';
  /** The trump suit of a Hokum bid. */
  suit: BalootSuit | null;
}

export interface BalootPlay {
  seat: Seat;
  card: BalootCard;
}

export interface BalootTrick {
  /** In playing order. */
  plays: BalootPlay[];
  winnerSeat: Seat;
  /** Raw points, the ten of the last trick included. */
  points: number;
}

export type BalootProjectType = 'sira' | 'fifty' | 'hundred' | 'four_hundred' | 'baloot';

export interface BalootProject {
  type: BalootProjectType;
  seat: Seat;
  raw: number;
  /** Game points under the contract in force. */
  points: number;
  cardIds: string[];
  /** Null for a four of a kind. */
  suit: BalootSuit | null;
  /** Place of its highest rank in the natural order. */
  highIndex: number;
  length: number;
}

export interface BalootHandResult {
  handNumber: number;
  mode: BalootMode;
  trumpSuit: BalootSuit | null;
  buyerSeat: Seat;
  buyerTeam: Team;
  multiplier: number;
  trickRaw: TeamPair;
  tricksWon: TeamPair;
  projectRaw: TeamPair;
  projectPoints: TeamPair;
  projectWinnerTeam: Team | null;
  /** Only the projects that counted. */
  projects: BalootProject[];
  trickPoints: TeamPair;
  /** The team that held King and Queen of trump. */
  balootTeam: Team | null;
  /** The buyers fell short: everything goes to the defenders. */
  khasara: boolean;
  /** The team that took all eight tricks. */
  kabootTeam: Team | null;
  /** What the hand added to the match scores. */
  awarded: TeamPair;
}

/** What every deal starts afresh. */
export interface BalootHand {
  phase: 'bid_r1' | 'bid_r2' | 'double' | 'play' | 'hand_end' | 'finished';
  dealer: Seat;
  turnSeat: Seat;
  turnDeadlineAt: number | null;
  /** Each seat's cards in the order received. */
  hands: Record<Seat, BalootCard[]>;
  /** Undealt cards, front first. */
  kitty: BalootCard[];
  /** Turned up for bidding; stays set after the buyer has taken it. */
  floorCard: BalootCard | null;
  bids: BalootBid[];
  /** The round 1 Hokum bidder, who buys unless somebody bids Sun. */
  pendingHokumSeat: Seat | null;
  mode: BalootMode | null;
  trumpSuit: BalootSuit | null;
  buyerSeat: Seat | null;
  buyerTeam: Team | null;
  multiplier: number;
  doublePassSeats: Seat[];
  leadSeat: Seat;
  currentTrick: BalootPlay[];
  tricks: BalootTrick[];
  tricksWon: TeamPair;
  trickRaw: TeamPair;
  projects: Record<Seat, BalootProject[]>;
  /** Whether each seat shows its projects; null while undecided. */
  projectDeclarations: Record<Seat, boolean | null>;
  projectsResolved: boolean;
  projectWinnerTeam: Team | null;
  balootSeat: Seat | null;
  balootAnnounced: boolean;
}

export interface BalootState extends GameStateCommon, BalootHand {
  phase: BalootHand['phase'];
  turnDeadlineAt: number | null;
  handNumber: number;
  scores: TeamPair;
  winningScore: number;
  lastHandResult: BalootHandResult | null;
}

export const logged = eventLog<BalootState>(EVENTS_KEPT);

export const turnTo = (state: BalootState, turnSeat: Seat, now: number): BalootState => ({
  ...state,
  turnSeat,
  turnDeadlineAt: now + BALOOT_TIMEOUT_MS,
});
