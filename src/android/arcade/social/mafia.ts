// Mafia: by night the Mafia strike, the Doctor protects and the Detective checks; by day everybody talks and
// then votes. The town wins when the Mafia are out, the Mafia when they are no longer outnumbered.

import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';
import { type NameOf, type Seat, type StepResult, type Told, withoutSeat } from '../seats';
import {
  ended,
  headlineOf,
  lobbyHeadline,
  MAFIA_WON,
  NOBODY_OUT,
  opening,
  SURVIVED,
  TOWN_WON,
  tell,
} from './mafiaStory';

export type MafiaRole = 'mafia' | 'doctor' | 'detective' | 'citizen';
export type MafiaPhase = 'lobby' | 'night' | 'day' | 'vote' | 'finished';

export type MafiaMove =
  | { action: 'night_kill' | 'night_save' | 'night_inspect'; targetSeat: Seat }
  | { action: 'ready_vote' }
  | { action: 'cast_vote'; targetSeat: Seat | null };

export const NIGHT_ACTIONS = {
  mafia: 'night_kill',
  doctor: 'night_save',
  detective: 'night_inspect',
} as const;

/** The vote of somebody who wants nobody out. */
export const SKIP = -1;

export interface MafiaPlayer {
  seatIndex: Seat;
  role: MafiaRole;
  alive: boolean;
}

export interface MafiaInvestigation {
  round: number;
  targetSeat: Seat;
  isMafia: boolean;
}

export interface MafiaState {
  phase: MafiaPhase;
  round: number;
  /** In English; `headlineTold` has it in both languages, as an event has. */
  headline: string;
  headlineTold?: Pair;
  /** How long a vote lasts. */
  turnMs: number;
  phaseDeadlineAt: number | null;
  players: MafiaPlayer[];
  /** Whom each seat chose in this night or this vote. */
  choices: Record<Seat, Seat>;
  doctorLastSavedSeat: Seat | null;
  investigations: MafiaInvestigation[];
  readyToVoteSeats: Seat[];
  forfeitedSeats: Seat[];
  winnerTeam: 'town' | 'mafia' | null;
  events: Told[];
}

/** Talking takes longer than choosing. */
const TURNS_IN_A_DAY = 4;
/** Time to open the role card, and to choose. */
const SHORTEST_NIGHT = 20_000;

/** A night always takes its whole time: else its length would tell who acts in it. */
function phaseTime({ phase, round, turnMs }: MafiaState): number {
  // In the first one newcomers read who they are, and find out how one chooses.
  if (phase === 'night') return Math.max(SHORTEST_NIGHT, round === 1 ? turnMs : turnMs / 2);
  return phase === 'day' ? turnMs * TURNS_IN_A_DAY : turnMs;
}

export const createMafiaLobby = (): MafiaState => ({
  phase: 'lobby',
  round: 0,
  ...lobbyHeadline,
  turnMs: 0,
  phaseDeadlineAt: null,
  players: [],
  choices: {},
  doctorLastSavedSeat: null,
  investigations: [],
  readyToVoteSeats: [],
  forfeitedSeats: [],
  winnerTeam: null,
  events: [],
});

/** One Mafia among five or six players, two up to nine, three beyond. */
export function createMafiaState(seats: Seat[], turnMs: number, now: number, random: Random): MafiaState {
  if (seats.length < 5 || seats.length > 12) throw new Error('Mafia needs 5 to 12 players.');
  const mafia: MafiaRole[] = Array(Math.floor((seats.length - 1) / 3)).fill('mafia');
  const special: MafiaRole[] = [...mafia, 'doctor', 'detective'];
  const roles = shuffled<MafiaRole>(
    seats.map((_, place) => special[place] ?? 'citizen'),
    random,
  );
  const players = seats.map((seatIndex, place) => ({ seatIndex, role: roles[place], alive: true }));
  const match = tell({ ...createMafiaLobby(), turnMs, players }, opening(mafia.length, seats.length));
  return enter(match, 'night', now);
}

const livingOf = (state: MafiaState): MafiaPlayer[] => state.players.filter(({ alive }) => alive);

export const mafiaPlayerAt = (state: MafiaState, seat: unknown): MafiaPlayer | undefined =>
  state.players.find(({ seatIndex }) => seatIndex === seat);

export const votesFor = (state: MafiaState, target: Seat): number =>
  Object.values(state.choices).filter((choice) => choice === target).length;

/** Whom this player may choose tonight. */
export function nightTargets(state: MafiaState, { seatIndex, role }: MafiaPlayer): Seat[] {
  const allowed = {
    mafia: (other: MafiaPlayer) => other.role !== 'mafia',
    doctor: (other: MafiaPlayer) => other.seatIndex !== state.doctorLastSavedSeat,
    detective: (other: MafiaPlayer) => other.seatIndex !== seatIndex,
    citizen: () => false,
  }[role];
  return livingOf(state)
    .filter(allowed)
    .map((other) => other.seatIndex);
}

/** The players for whom the phase still waits. */
export function awaited(state: MafiaState): MafiaPlayer[] {
  return livingOf(state).filter(({ seatIndex, role }) => {
    if (state.phase === 'day') return !state.readyToVoteSeats.includes(seatIndex);
    const chooses = state.phase === 'vote' || (state.phase === 'night' && role !== 'citizen');
    return chooses && state.choices[seatIndex] === undefined;
  });
}

function eliminated(
  state: MafiaState,
  seat: Seat,
  how: Parameters<typeof ended>[0],
  nameOf: NameOf,
): MafiaState {
  const players = state.players.map((each) => (each.seatIndex === seat ? { ...each, alive: false } : each));
  const { role } = mafiaPlayerAt(state, seat)!;
  return tell({ ...state, players }, ended(how, nameOf(seat), role));
}

/** The finished match, once a side has won. */
function decided(state: MafiaState): MafiaState | null {
  const living = livingOf(state);
  const mafia = living.filter(({ role }) => role === 'mafia').length;
  if (mafia > 0 && mafia * 2 < living.length) return null;
  const winnerTeam = mafia === 0 ? 'town' : 'mafia';
  return tell(
    { ...state, phase: 'finished', phaseDeadlineAt: null, choices: {}, readyToVoteSeats: [], winnerTeam },
    mafia === 0 ? TOWN_WON : MAFIA_WON,
  );
}

function enter(state: MafiaState, phase: 'night' | 'day' | 'vote', now: number): MafiaState {
  const entered: MafiaState = {
    ...state,
    phase,
    round: state.round + (phase === 'night' ? 1 : 0),
    ...headlineOf(phase, state),
    choices: {},
    readyToVoteSeats: [],
  };
  return beginMafiaPhaseAnew(entered, now);
}

export const beginMafiaPhaseAnew = (state: MafiaState, now: number): MafiaState => ({
  ...state,
  phaseDeadlineAt: now + phaseTime(state),
});

function endNight(state: MafiaState, nameOf: NameOf): MafiaState {
  const chosenBy = (role: MafiaRole): (Seat | undefined)[] =>
    state.players.flatMap((player) => (player.role === role ? (state.choices[player.seatIndex] ?? []) : []));
  const strikes = chosenBy('mafia');
  const backing = (seat: Seat | undefined) => strikes.filter((other) => other === seat).length;
  // When the Mafia disagree evenly, the one in the earliest seat has the say.
  const [victim] = [...strikes].sort((a, b) => backing(b) - backing(a));
  const [saved = null] = chosenBy('doctor');

  const dawn = { ...state, doctorLastSavedSeat: saved };
  if (victim === undefined || victim === saved) return tell(dawn, SURVIVED);
  return eliminated(dawn, victim, 'night', nameOf);
}

/** A suspect is out only when ahead of every other suspect and of the skips. */
function endVote(state: MafiaState, nameOf: NameOf): MafiaState {
  const options = [SKIP, ...livingOf(state).map(({ seatIndex }) => seatIndex)];
  const [first, second] = options.sort((a, b) => votesFor(state, b) - votesFor(state, a));
  if (first === SKIP || votesFor(state, first) === votesFor(state, second)) {
    return tell(state, NOBODY_OUT);
  }
  return eliminated(state, first, 'vote', nameOf);
}

/** Ends the phase with what has been chosen so far: its time is up, or by day everybody has. */
export function endMafiaPhase(state: MafiaState, nameOf: NameOf, now: number): MafiaState {
  if (state.phase === 'day') return enter(state, 'vote', now);
  if (state.phase !== 'night' && state.phase !== 'vote') return state;
  const night = state.phase === 'night';
  const after = night ? endNight(state, nameOf) : endVote(state, nameOf);
  return decided(after) ?? enter(after, night ? 'day' : 'night', now);
}

/** Whatever the leaver chose, and whoever chose the leaver, chooses nothing. */
function withoutLeaver(state: MafiaState, seat: Seat, nameOf: NameOf): MafiaState {
  const choices = Object.entries(state.choices).filter(
    ([by, target]) => Number(by) !== seat && target !== seat,
  );
  return {
    ...eliminated(state, seat, 'left', nameOf),
    choices: Object.fromEntries(choices),
    readyToVoteSeats: withoutSeat(state.readyToVoteSeats, seat),
  };
}

/** The state with the player's wish in it, or why it is refused. */
function wished(
  state: MafiaState,
  player: MafiaPlayer,
  action: string,
  target: unknown,
): MafiaState | string {
  const { seatIndex: seat, role } = player;
  const choosing = (choice: Seat) => ({ ...state, choices: { ...state.choices, [seat]: choice } });
  if (action === 'ready_vote') {
    if (state.phase !== 'day') return 'You can only get ready during the day.';
    const ready = state.readyToVoteSeats;
    return { ...state, readyToVoteSeats: ready.includes(seat) ? withoutSeat(ready, seat) : [...ready, seat] };
  }
  if (action === 'cast_vote') {
    if (state.phase !== 'vote') return 'No vote is open.';
    if (target === null) return choosing(SKIP);
    const suspect = mafiaPlayerAt(state, target);
    return suspect?.alive ? choosing(suspect.seatIndex) : 'Vote for a player who is still in.';
  }
  if (role === 'citizen' || action !== NIGHT_ACTIONS[role]) return 'Your role cannot do that.';
  if (state.phase !== 'night') return 'That can only be done at night.';
  const chosen = nightTargets(state, player).find((other) => other === target);
  if (chosen === undefined) return 'You cannot choose that player tonight.';
  if (role !== 'detective') return choosing(chosen);
  if (state.choices[seat] !== undefined) return 'You have checked a player tonight.';
  // Answered at once, while everybody's card lies open: whoever had to open theirs by day would be known by it.
  const finding = {
    round: state.round,
    targetSeat: chosen,
    isMafia: mafiaPlayerAt(state, chosen)?.role === 'mafia',
  };
  return { ...choosing(chosen), investigations: [...state.investigations, finding] };
}

function goOn(state: MafiaState, nameOf: NameOf, now: number): MafiaState {
  const waits = state.phase === 'night' || awaited(state).length > 0;
  return decided(state) ?? (waits ? state : endMafiaPhase(state, nameOf, now));
}

/** A choice may be changed for as long as its phase lasts, unless it has been answered. */
export function applyMafiaAction(
  state: MafiaState,
  seat: Seat,
  { action, targetSeat, yields }: { action: string; targetSeat?: unknown; yields?: unknown },
  nameOf: NameOf,
  now: number,
): StepResult<MafiaState> {
  const player = mafiaPlayerAt(state, seat);
  if (state.phase === 'finished') return { state, error: 'This match has finished.' };
  if (!player || state.forfeitedSeats.includes(seat)) return { state, error: 'You are not in this match.' };
  if (action === 'forfeit') {
    const left = { ...state, forfeitedSeats: [...state.forfeitedSeats, seat] };
    return { state: player.alive ? goOn(withoutLeaver(left, seat, nameOf), nameOf, now) : left };
  }
  // Nobody has pressed for it: it counts only where the Mafia have chosen nobody else.
  const chosen = (other: MafiaPlayer) =>
    other.role === 'mafia' && state.choices[other.seatIndex] !== undefined;
  if (yields && player.role === 'mafia' && state.players.some(chosen)) return { state };
  const next = player.alive ? wished(state, player, action, targetSeat) : 'You are out of this match.';
  return typeof next === 'string' ? { state, error: next } : { state: goOn(next, nameOf, now) };
}
