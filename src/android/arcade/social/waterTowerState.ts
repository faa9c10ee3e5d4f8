// The full record of a Water Tower match, its first deal, and what every phase shares: entries of the log,
// the change of phase, deaths and victory. Functions here write into a state that the caller has copied.

import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';
import { inWords, numberedSeat, type Seat, type Told } from '../seats';
import {
  rolesOfKind,
  WATER_TOWER_ROLES,
  type WaterTowerRoleId,
  type WaterTowerTeam,
  waterTowerTeam,
} from './waterTowerRoles';

export type WaterTowerPhase =
  'lobby' | 'night' | 'night_review' | 'dawn' | 'day' | 'nomination_vote' | 'dusk' | 'finished';

export type WaterTowerPacing = 'live' | 'async';

const SECOND = 1000;
const HOUR = 3600 * SECOND;

/** How long each phase lasts; lobbies and finished matches have no clock. */
export const WATER_TOWER_PHASE_MS = {
  live: {
    night: 60 * SECOND,
    night_review: 45 * SECOND,
    dawn: 10 * SECOND,
    day: 240 * SECOND,
    nomination_vote: 60 * SECOND,
    dusk: 10 * SECOND,
  },
  async: {
    night: 8 * HOUR,
    night_review: 4 * HOUR,
    dawn: 15 * SECOND,
    day: 12 * HOUR,
    nomination_vote: 6 * HOUR,
    dusk: 15 * SECOND,
  },
};

/** What the table was set up with. Further fields travel along untouched. */
export interface WaterTowerConfig {
  pacing: WaterTowerPacing;
  /** "human": a person in seat -1 reviews the nights; anything else leaves them to the rules. */
  storytellerMode: string;
  scriptId: string;
}

export interface WaterTowerInboxEntry {
  id: string;
  nightNumber: number;
  title: string;
  body: string;
  /** What it says, for a reader of either language; none where a Storyteller has written it. */
  told?: Pair;
  at: number;
}

export interface WaterTowerPlayer {
  seatIndex: Seat;
  alive: boolean;
  /** The dead keep one vote; a yes spends it. */
  ghostVoteUsed: boolean;
  trueRole: WaterTowerRoleId;
  /** What the player is told: the Deluded believes another role. */
  perceivedRole: WaterTowerRoleId;
  reminderTokens: string[];
  nightInbox: WaterTowerInboxEntry[];
  usedDayAbility: boolean;
}

export interface WaterTowerResolution extends Told {
  kind: 'poison' | 'protect' | 'kill' | 'info';
  targetSeat: Seat | null;
}

/** What one player's night comes to; a human Storyteller may replace it. */
export interface WaterTowerNightItem {
  seatIndex: Seat;
  roleId: WaterTowerRoleId;
  suggestedResolution: WaterTowerResolution;
  resolution: WaterTowerResolution | null;
  approved: boolean;
}

export interface WaterTowerNomination {
  nominatorSeat: Seat | null;
  nomineeSeat: Seat | null;
  votes: Record<number, boolean>;
  /** Who will be executed at dusk, and the votes that decided it. */
  onTheBlockSeat: Seat | null;
  onTheBlockVotes: number;
  closesAt: number | null;
}

export interface WaterTowerPublicEntry extends Told {
  id: string;
  dayNumber: number;
  phase: WaterTowerPhase;
  at: number;
}

export type WaterTowerPrivateEntry = WaterTowerPublicEntry & { seatIndex: Seat };

export interface WaterTowerWhisper {
  id: string;
  seats: [Seat, Seat];
}

export interface WaterTowerState extends WaterTowerConfig {
  phase: WaterTowerPhase;
  dayNumber: number;
  phaseDeadlineAt: number | null;
  /** By rising seat. */
  players: WaterTowerPlayer[];
  /** Tonight's answers by seat; an acknowledgement is an empty list. */
  nightActions: Record<number, Seat[]>;
  grimoireQueue: WaterTowerNightItem[];
  /** A good player who registers as the Demon to the Oracle. */
  redHerringSeat: Seat | null;
  /** Roles that the Phantom can safely claim. */
  demonBluffs: WaterTowerRoleId[];
  poisonedSeat: Seat | null;
  protectedSeat: Seat | null;
  executedSeat: Seat | null;
  nomination: WaterTowerNomination;
  nominatedSeats: Seat[];
  nominatorSeats: Seat[];
  readySeats: Seat[];
  /** When the day began it got this deadline; votes do not lengthen it. */
  dayDeadlineAt: number | null;
  publicLog: WaterTowerPublicEntry[];
  activeWhispers: WaterTowerWhisper[];
  /** Who is in the Storyteller's voice booth. */
  stBoothSeat: Seat | null;
  winnerTeam: WaterTowerTeam | null;
  winnerReason: string | null;
  chronicle: (WaterTowerPublicEntry | WaterTowerPrivateEntry)[];
  turnCount: number;
}

export const isEvil = (player: WaterTowerPlayer): boolean => waterTowerTeam(player.trueRole) === 'evil';
export const livingPlayers = (state: WaterTowerState): WaterTowerPlayer[] =>
  state.players.filter((player) => player.alive);
export const playerAt = (state: WaterTowerState, seat: unknown): WaterTowerPlayer | undefined =>
  state.players.find((player) => player.seatIndex === seat);

export const noNomination = (): WaterTowerNomination => ({
  nominatorSeat: null,
  nomineeSeat: null,
  votes: {},
  onTheBlockSeat: null,
  onTheBlockVotes: 0,
  closesAt: null,
});

export const createWaterTowerLobby = (config: WaterTowerConfig): WaterTowerState => ({
  ...config,
  phase: 'lobby',
  dayNumber: 0,
  phaseDeadlineAt: null,
  players: [],
  nightActions: {},
  grimoireQueue: [],
  redHerringSeat: null,
  demonBluffs: [],
  poisonedSeat: null,
  protectedSeat: null,
  executedSeat: null,
  nomination: noNomination(),
  nominatedSeats: [],
  nominatorSeats: [],
  readySeats: [],
  dayDeadlineAt: null,
  publicLog: [],
  activeWhispers: [],
  stBoothSeat: null,
  winnerTeam: null,
  winnerReason: null,
  chronicle: [],
  turnCount: 0,
});

/** By number of players: Townsfolk, Outsiders and Minions. The Phantom is always there. */
const ROLE_COUNTS: Record<number, [townsfolk: number, outsiders: number, minions: number]> = {
  5: [3, 0, 1],
  6: [3, 1, 1],
  7: [5, 0, 1],
  8: [5, 1, 1],
  9: [5, 2, 1],
  10: [7, 0, 2],
};

/** Gives out the roles. The night that follows is not yet settled. */
export function dealWaterTower(
  seats: readonly Seat[],
  config: WaterTowerConfig,
  now: number,
  random: Random,
): WaterTowerState {
  const counts = ROLE_COUNTS[seats.length];
  const valid =
    new Set(seats).size === seats.length && seats.every((seat) => Number.isInteger(seat) && seat >= 0);
  if (!counts || !valid) throw new Error('Water Tower requires 5–10 distinct player seats.');

  const [townsfolk, outsiders, minions] = counts;
  const dealt = shuffled<WaterTowerRoleId>(
    [
      ...shuffled(rolesOfKind('townsfolk'), random).slice(0, townsfolk),
      ...shuffled(rolesOfKind('outsider'), random).slice(0, outsiders),
      ...shuffled(rolesOfKind('minion'), random).slice(0, minions),
      'phantom',
    ],
    random,
  );
  const notDealt = (id: WaterTowerRoleId) => !dealt.includes(id);
  const spare = shuffled(rolesOfKind('townsfolk').filter(notDealt), random);
  const players = [...seats]
    .sort((a, b) => a - b)
    .map(
      (seatIndex, i): WaterTowerPlayer => ({
        seatIndex,
        alive: true,
        ghostVoteUsed: false,
        trueRole: dealt[i],
        perceivedRole: dealt[i] === 'deluded' ? spare[0] : dealt[i],
        reminderTokens: [],
        nightInbox: [],
        usedDayAbility: false,
      }),
    );
  const safeClaims = [
    ...spare.slice(notDealt('deluded') ? 0 : 1),
    ...rolesOfKind('outsider').filter(notDealt),
  ];
  const herrings = players.filter((player) => !isEvil(player) && player.perceivedRole !== 'oracle');

  return {
    ...createWaterTowerLobby(config),
    players,
    demonBluffs: safeClaims.slice(0, 3),
    redHerringSeat: shuffled(herrings, random)[0]?.seatIndex ?? null,
    phase: 'night',
    dayNumber: 1,
    phaseDeadlineAt: now + WATER_TOWER_PHASE_MS[config.pacing].night,
  };
}

export function changePhase(
  state: WaterTowerState,
  phase: Exclude<WaterTowerPhase, 'lobby'>,
  now: number,
): void {
  state.phase = phase;
  state.turnCount += 1;
  state.phaseDeadlineAt = phase === 'finished' ? null : now + WATER_TOWER_PHASE_MS[state.pacing][phase];
  state.stBoothSeat = null;
  if (phase === 'night' || phase === 'finished') state.activeWhispers = [];
}

/** After a time in which nobody could act. The day around a vote lasts as much longer as the vote does. */
export function beginWaterTowerPhaseAnew(state: WaterTowerState, now: number): WaterTowerState {
  const { phase, pacing, phaseDeadlineAt, dayDeadlineAt } = state;
  if (phase === 'lobby' || phase === 'finished' || phaseDeadlineAt === null) return state;
  const deadline = now + WATER_TOWER_PHASE_MS[pacing][phase];
  return {
    ...state,
    phaseDeadlineAt: deadline,
    dayDeadlineAt: dayDeadlineAt && dayDeadlineAt + deadline - phaseDeadlineAt,
  };
}

export function announce(state: WaterTowerState, told: Pair, at: number): void {
  const { dayNumber, phase } = state;
  const entry = { id: `public-${state.publicLog.length}`, ...inWords(told), dayNumber, phase, at };
  state.publicLog.push(entry);
  state.chronicle.push(entry);
}

/** For the chronicle that everybody reads once the match is over. */
export function notePrivately(state: WaterTowerState, seatIndex: Seat, text: string, at: number): void {
  const { dayNumber, phase } = state;
  state.chronicle.push({ id: `private-${state.chronicle.length}`, phase, dayNumber, at, seatIndex, text });
}

export function tell(
  state: WaterTowerState,
  player: WaterTowerPlayer,
  title: string,
  { text: body, told }: Told,
  at: number,
): void {
  const id = `night-${state.dayNumber}-${player.nightInbox.length}`;
  player.nightInbox.push({ id, nightNumber: state.dayNumber, title, body, told, at });
}

function finish(state: WaterTowerState, team: WaterTowerTeam, reason: Pair, at: number): void {
  state.winnerTeam = team;
  state.winnerReason = inWords(reason).text;
  changePhase(state, 'finished', at);
  announce(state, reason, at);
}

/** Who takes over from a dead Demon. By day only the Heir can, and only while enough people live. */
function successor(
  state: WaterTowerState,
  cause: DeathCause,
  aliveBefore: number,
): WaterTowerPlayer | undefined {
  const minions = livingPlayers(state).filter(
    ({ trueRole }) => WATER_TOWER_ROLES[trueRole].kind === 'minion',
  );
  const heir = minions.find(
    ({ trueRole, seatIndex }) => trueRole === 'heir' && seatIndex !== state.poisonedSeat,
  );
  if (aliveBefore >= 5 && heir) return heir;
  return cause === 'night' ? minions[0] : undefined;
}

export type DeathCause = 'night' | 'execution' | 'marksman';

export function killPlayer(
  state: WaterTowerState,
  player: WaterTowerPlayer,
  cause: DeathCause,
  at: number,
): void {
  const aliveBefore = livingPlayers(state).length;
  player.alive = false;
  const seat = numberedSeat(player.seatIndex);
  const executed = cause === 'execution';
  announce(
    state,
    executed
      ? ['{seat} was executed.', '{seat} انعدم.', { seat }]
      : ['{seat} died.', '{seat} مات.', { seat }],
    at,
  );

  if (player.trueRole === 'martyr' && cause === 'execution' && player.seatIndex !== state.poisonedSeat) {
    finish(state, 'evil', ['The Martyr was executed. Evil wins.', 'انعدم الـMartyr، ففاز الشر.'], at);
    return;
  }
  if (player.trueRole === 'phantom') {
    const heir = successor(state, cause, aliveBefore);
    if (!heir) {
      finish(state, 'good', ['The Demon died. Good wins.', 'مات الشيطان، ففاز الخير.'], at);
      return;
    }
    heir.trueRole = 'phantom';
    heir.perceivedRole = 'phantom';
    tell(state, heir, 'New role', inWords(['You are now the Phantom.', 'صرت الحين الـPhantom.']), at);
    notePrivately(state, heir.seatIndex, 'Became the Phantom.', at);
  }
  if (livingPlayers(state).length <= 2)
    finish(
      state,
      'evil',
      ['Only two players remain alive. Evil wins.', 'ما بقى إلا لاعبين اثنين، ففاز الشر.'],
      at,
    );
}
