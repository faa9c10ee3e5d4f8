// Seats, teams, turns and the event log: what every table game shares.

import type { Random } from '@/core/random';
import { type Pair, sentence, withoutMarks } from '@/design/sentence';

export type Seat = number;
export type Team = 0 | 1;

/** What has happened. */
export interface Told {
  /** In English, for an app that knows no other. */
  text: string;
  /** For each reader in their own language. A log that shows its latest line alone drops it from the others. */
  told?: Pair;
}

export interface GameEvent extends Told {
  seat: Seat;
  /** Epoch milliseconds. */
  at: number;
}

export interface GameStateCommon {
  /** The seats taking part, in turn order. */
  activeSeats: Seat[];
  teamMode: boolean;
  phase: string;
  turnSeat: Seat;
  /** Raised by every counted action: tells views that something changed. */
  turnCount: number;
  winnerSeat: Seat | null;
  winnerTeam: Team | null;
  /** Oldest first, trimmed to the engine's length. */
  events: GameEvent[];
  /** When `turnSeat` must have acted; none when the match is over or no clock runs. */
  turnDeadlineAt?: number | null;
  autoPlaySeats: Seat[];
  forfeitedSeats: Seat[];
}

/** What an engine step answers: the next state, or the very same state object with the reason it was refused. */
export interface StepResult<State> {
  state: State;
  error?: string;
}

/** The display name of a seat's player, for the event log. */
export type NameOf = (seat: Seat) => string;

export const botName: NameOf = (seat) => `BOT ${seat + 1}`;

/** Who deals on when nobody has asked for it. */
export const DEALS_ITSELF = 'Table';

/** The server says "Bot 1" to everybody, and the rules "Seat 1"; each reader has it in their own language. */
export function calledHere(name: string): Pair | string {
  if (name === DEALS_ITSELF) return [name, 'الطاولة'];
  const [, what, number] = /^(Bot|Seat) (\d+)$/.exec(name) ?? [];
  if (what === 'Seat') return ['Seat {number}', 'المقعد {number}', { number }];
  return what ? ['Bot {number}', 'روبوت {number}', { number }] : name;
}

/** Where the rules know no name. */
export const numberedSeat: NameOf = (seat) => `Seat ${seat + 1}`;

export const TURN_TIMEOUT_MS = 25_000;
export const AWAY_STEP_MS = 3_000;

export const teamIndexOf = (seat: Seat): Team => (Math.abs(seat) % 2) as Team;

export const partnerSeatOf = (seat: Seat): Seat => (Math.abs(seat) + 2) % 4;

const TEAM_A: Pair = ['TEAM A', 'الفريق أ'];
const TEAM_B: Pair = ['TEAM B', 'الفريق ب'];
export const teamCalled = (team: number): Pair => (team === 0 ? TEAM_A : TEAM_B);
export const teamLabel = (team: number): string => teamCalled(team)[0];

export const otherTeam = (team: Team): Team => (team === 0 ? 1 : 0);

export const areTeammates = (state: { teamMode: boolean }, a: Seat, b: Seat): boolean =>
  state.teamMode && a !== b && teamIndexOf(a) === teamIndexOf(b);

/** One value for each team. */
export type TeamPair = [number, number];

export const addToTeam = (pair: TeamPair, team: Team, amount: number): TeamPair =>
  team === 0 ? [pair[0] + amount, pair[1]] : [pair[0], pair[1] + amount];

export const withSeat = (seats: Seat[], seat: Seat): Seat[] =>
  seats.includes(seat) ? seats : [...seats, seat];

export const withoutSeat = (seats: Seat[], seat: Seat): Seat[] => seats.filter((other) => other !== seat);

/** The seats that have not left, in turn order. */
export const liveSeats = (state: Pick<GameStateCommon, 'activeSeats' | 'forfeitedSeats'>): Seat[] =>
  state.activeSeats.filter((seat) => !state.forfeitedSeats.includes(seat));

export const inWords = (told: Pair): Told => ({ text: withoutMarks(sentence(told, false)), told });

/** A game's way to add a line to its log, which keeps the last `kept`. A log that nobody reads is in English alone. */
export const eventLog =
  <State extends { events: GameEvent[] }>(kept: number) =>
  (state: State, what: Pair | string, seat: Seat, at = Date.now()): State => {
    const earlier = state.events.slice(1 - kept).map(({ text, seat, at }) => ({ text, seat, at }));
    const latest = typeof what === 'string' ? { text: what } : inWords(what);
    return { ...state, events: [...earlier, { ...latest, seat, at }] };
  };

/** How a match stands once a leaver has lost it for the whole team. */
export function lostByTeamOf(
  seat: Seat,
  { activeSeats, forfeitedSeats, autoPlaySeats }: Omit<GameStateCommon, 'teamMode'>,
) {
  const team = teamIndexOf(seat);
  const losers = activeSeats.filter((other) => teamIndexOf(other) === team);
  return {
    phase: 'finished' as const,
    winnerSeat: activeSeats.find((other) => !losers.includes(other))!,
    winnerTeam: otherTeam(team),
    turnDeadlineAt: null,
    forfeitedSeats: [...new Set([...forfeitedSeats, ...losers])],
    autoPlaySeats: autoPlaySeats.filter((other) => !losers.includes(other)),
  };
}

/** Whoever leaves has decided the match. */
export const lostFor = (name: string, winner: Pair, wins = 'wins'): Pair => [
  '{name} forfeited — {winner} {wins}!',
  'انسحاب {name}. الفايز: {winner}!',
  { name, winner, wins },
];

export const firstSeats = (players: number): Seat[] => Array.from({ length: players }, (_, seat) => seat);

/** Two players sit opposite each other. */
export function seatsForPlayerCount(count: number): Seat[] {
  if (count <= 2) return [0, 2];
  return count === 3 ? [0, 1, 2] : [0, 1, 2, 3];
}

export const nextTurnDeadline = (
  state: { turnSeat: Seat; autoPlaySeats: Seat[] },
  now: number = Date.now(),
): number => now + (state.autoPlaySeats.includes(state.turnSeat) ? AWAY_STEP_MS : TURN_TIMEOUT_MS);

export const rollDieSecure = (random: Random = Math.random): number => 1 + Math.floor(6 * random());
