// The two games of secret roles. Nobody is on turn in them: everybody acts at once, until the phase ends.
import { socialWin } from '@/android/arcade/catalogue';
import { firstSeats, numberedSeat, type Seat } from '@/android/arcade/seats';
import {
  applyMafiaAction,
  awaited,
  beginMafiaPhaseAnew,
  createMafiaLobby,
  createMafiaState,
  endMafiaPhase,
  type MafiaPlayer,
  type MafiaState,
  mafiaPlayerAt,
} from '@/android/arcade/social/mafia';
import { chooseMafiaMove } from '@/android/arcade/social/mafiaBots';
import { projectMafiaState } from '@/android/arcade/social/mafiaView';
import {
  advanceWaterTowerIfDue,
  applyWaterTowerAction,
  createInitialWaterTowerState,
  createWaterTowerLobby,
  STORYTELLER_SEAT,
} from '@/android/arcade/social/waterTower';
import {
  beginWaterTowerPhaseAnew,
  playerAt,
  type WaterTowerConfig,
  type WaterTowerState,
} from '@/android/arcade/social/waterTowerState';
import { projectWaterTowerState } from '@/android/arcade/social/waterTowerView';
import type { Deal } from '@/android/arcade/table/game';
import { TABLE_FACTS } from '@/android/arcade/tableGames';
import { SECOND } from '../../base/clock';
import type { OnlineGame, Outcome, Readers, Sitting } from './game';

/**
 * Null tells the caller that the match goes on. The whole winning side stands in `winners`, and
 * its first seat alone goes into `winnerSeat`.
 */
function sideWon(game: string, state: unknown): Outcome | null {
  const winners = socialWin({ game, state })?.seats;
  // A room without a winning seat would read as a draw.
  return winners ? { winners, winnerSeat: winners[0] ?? null, winnerTeam: null } : null;
}

const NOT_YOURS = { refusal: 'This channel is not yours.' };
/**
 * The wait before each single bot's move: three bots that are still awaited take about 2.7
 * seconds, one after another.
 */
const MAFIA_BOT_MS = 900;

/** Nobody can talk a victim over with a bot. So the bots of the Mafia strike last, and only if no partner has. */
const idleBots = (state: MafiaState, { bots }: Sitting, strikers: boolean) =>
  awaited(state).filter(
    ({ seatIndex, role }) =>
      bots.includes(seatIndex) && strikers === (state.phase === 'night' && role === 'mafia'),
  );

/**
 * The bot chooses from the view of its own seat, so it knows no more than a person sitting there,
 * and its move goes through `act` like anybody's. An error from `act` is dropped here, and just
 * the state is kept.
 */
function botMoves(state: MafiaState, { seatIndex }: MafiaPlayer, at: Sitting): MafiaState {
  const move = chooseMafiaMove(projectMafiaState(state, seatIndex), seatIndex, at.random);
  return mafia.act(state, seatIndex, { ...move, yields: state.phase === 'night' }, at).state;
}

export const mafia: OnlineGame<MafiaState> = {
  // The number of players asked for is ignored: each table has the same places.
  places: () => firstSeats(TABLE_FACTS.mafia.players[1]),
  lobby: () => projectMafiaState(createMafiaLobby(), null),
  deal: ({ seats }, { turnMs, now, random }) => createMafiaState(seats, turnMs, now, random),
  act: (state, seat, { action, targetSeat, yields }, { nameOf, now }) =>
    applyMafiaAction(state, seat, { action, targetSeat, yields }, nameOf, now),
  forfeit: (state, seat, at) => mafia.act(state, seat, { action: 'forfeit' }, at),

  bot(state, at) {
    // At night this passes over the bots of the Mafia. When they are the last ones awaited there
    // is no step to take, and the night runs on to its deadline, where `timeUp` moves them.
    const [bot] = idleBots(state, at, false);
    return bot ? { pause: MAFIA_BOT_MS, step: () => botMoves(state, bot, at) } : null;
  },
  deadline: (state) => state.phaseDeadlineAt,
  anew: (state, { now }) => beginMafiaPhaseAnew(state, now),
  timeUp(state, at) {
    // Each striker moves on the state that the one before it left, so it can take that strike into
    // account. Outside the night the list is empty, and the phase simply ends.
    const chosen = idleBots(state, at, true).reduce((before, bot) => botMoves(before, bot, at), state);
    return endMafiaPhase(chosen, at.nameOf, at.now);
  },

  mayMove: (state, seat) => awaited(state).some(({ seatIndex }) => seatIndex === seat),
  // `turnSeat` is a mere filler, as nobody is on turn. `isMyTurn` is what tells a viewer that the
  // match waits for them; for a viewer without a seat it is false.
  view: (state, viewer) => ({
    state: projectMafiaState(state, viewer),
    turnSeat: 0,
    isMyTurn: viewer !== null && mafia.mayMove(state, viewer),
  }),
  outcome: (state) => sideWon('mafia', state),

  readers(state, sender, channel) {
    const player = mafiaPlayerAt(state, sender);
    // This comes before the channels are told apart, so the dead are kept out of the town channel
    // as well. A sender who is no player passes and may write to the town.
    if (player && !player.alive)
      return { refusal: 'You are out, so you can only read until the match ends.' };
    if (channel === 'town') return 'everybody';
    if (channel !== 'evil' || player?.role !== 'mafia') return NOT_YOURS;
    return projectMafiaState(state, sender).mafiaSeats;
  },
  // Compared with false, so that a seat without a player does not count as out.
  isOut: (state, seat) => mafiaPlayerAt(state, seat)?.alive === false,
};

/** Every whisper is announced in the match's log, which must not grow without end. */
const WHISPERS_A_DAY = 6;

/**
 * The log is the only count there is. If the sentence that announces a whisper were worded
 * differently, this would find nothing and the limit would no longer hold.
 */
const whispersToday = ({ publicLog, dayNumber }: WaterTowerState, seat: Seat) =>
  publicLog.filter(
    (entry) => entry.dayNumber === dayNumber && entry.text.startsWith(`${numberedSeat(seat)} stepped aside`),
  ).length;

/** Two who have agreed on it both ask, and the second must not read that they cannot whisper. */
const isWhisperOf = ({ activeWhispers }: WaterTowerState, seat: Seat, other: unknown) =>
  activeWhispers.some(({ seats }) => seats.includes(seat) && seats.some((each) => each === other));

const configOf = ({ seats }: Deal): WaterTowerConfig => ({
  pacing: 'live',
  storytellerMode: seats.includes(STORYTELLER_SEAT) ? 'human' : 'auto',
  scriptId: 'standard',
});

function isAwaited(state: WaterTowerState, viewer: Seat | null): boolean {
  if (viewer === STORYTELLER_SEAT) return state.phase === 'night_review';
  const player = playerAt(state, viewer);
  if (!player || state.phase !== 'nomination_vote') return false;
  // The dead are awaited while their ghost vote is unused. A vote of false has been cast too, so
  // the test is for undefined.
  return (player.alive || !player.ghostVoteUsed) && state.nomination.votes[player.seatIndex] === undefined;
}

/** Always one player and the Storyteller: an answer meant for one must never reach the whole town. */
function withStoryteller(state: WaterTowerState, sender: Seat): Readers {
  if (state.storytellerMode !== 'human') return { refusal: 'The Storyteller of this table is automatic.' };
  // A player can write to the Storyteller without being in the booth, but the Storyteller's words
  // need somebody in it to go to.
  const player = sender === STORYTELLER_SEAT ? state.stBoothSeat : sender;
  return player === null ? { refusal: 'Take a player into your booth first.' } : [STORYTELLER_SEAT, player];
}

/** Where the town woke as soon as the last one has chosen, all would see whose phone that was. */
const WAKES_EVERY = 20 * SECOND;

interface TownState extends WaterTowerState {
  /** When a night ends in which everybody has chosen. */
  dawn?: { dayNumber: number; at: number };
}

/**
 * Undoes the end of the night that the last choice brought about: of the new state just the
 * choices are kept. The dawn falls on a mark counted back from the deadline in steps of 20
 * seconds. With 47 seconds left, two steps are taken off, and the town wakes in 7 seconds; with
 * exactly 20 left, none is, and it wakes at the deadline. The phase must have a deadline.
 */
function sleepsOn(before: WaterTowerState, { nightActions }: WaterTowerState, now: number): TownState {
  const { dayNumber, phaseDeadlineAt } = before;
  const left = phaseDeadlineAt! - now;
  const at = phaseDeadlineAt! - Math.floor((left - 1) / WAKES_EVERY) * WAKES_EVERY;
  return { ...before, nightActions, dawn: { dayNumber, at } };
}

export const waterTower: OnlineGame<TownState> = {
  places: () => firstSeats(TABLE_FACTS.watertower.players[1]),
  lobby: (deal) => projectWaterTowerState(createWaterTowerLobby(configOf(deal)), null),
  deal(deal, { now, random }) {
    // The Storyteller holds a seat at the table but is no player. The same seat makes `configOf`
    // choose a human Storyteller.
    const players = deal.seats.filter((seat) => seat !== STORYTELLER_SEAT);
    return createInitialWaterTowerState(players, configOf(deal), now, random);
  },
  act(state, seat, { action, targetSeat, targetSeats, vote, itemId, text, token, enabled }, { now, random }) {
    if (action === 'start_whisper' && isWhisperOf(state, seat, targetSeat)) return { state };
    const fields = { targetSeat, targetSeats, vote, itemId, text, token, enabled };
    const step = applyWaterTowerAction(state, seat, action, fields, now, random);
    if (action === 'submit_night_action' && step.state.phase !== state.phase)
      return { state: sleepsOn(state, step.state, now) };
    // Counted after the step, as the new whisper is in the log only then. The sixth of a day
    // passes with 6; the seventh makes 7, and the state from before it is returned with the error.
    if (whispersToday(step.state, seat) <= WHISPERS_A_DAY) return step;
    return { state, error: 'You have whispered enough for today.' };
  },
  // The role stays in the town, silent: taking it out would give it away or decide the match.
  forfeit: (state, seat) => ({
    state: seat === STORYTELLER_SEAT ? { ...state, storytellerMode: 'auto' } : state,
  }),

  bot: () => null,
  // A dawn stays in the state after its night, so its day is compared: one left from an earlier
  // night must not end this one.
  deadline: ({ phase, dayNumber, dawn, phaseDeadlineAt }) =>
    phase === 'night' && dawn?.dayNumber === dayNumber ? dawn.at : phaseDeadlineAt,
  anew: (state, { now }) => beginWaterTowerPhaseAnew(state, now),
  // At dawn the phase's own deadline may still lie ahead, so it is moved to now; otherwise the
  // phase would not be due yet.
  timeUp: (state, { now, random }) => advanceWaterTowerIfDue({ ...state, phaseDeadlineAt: now }, now, random),

  // Nobody is out before the first day, on which everybody may nominate.
  mayMove: () => true,
  view(state, viewer) {
    const view = projectWaterTowerState(state, viewer);
    return { state: view, turnSeat: 0, isMyTurn: view.myNeedsNightAction || isAwaited(state, viewer) };
  },
  outcome: (state) => (state.winnerTeam ? sideWon('watertower', projectWaterTowerState(state, null)) : null),

  readers(state, sender, channel) {
    // Unlike in the Mafia, the dead may go on talking to the town here.
    if (channel === 'town') return 'everybody';
    if (sender === null) return NOT_YOURS;
    if (channel === 'storyteller') return withStoryteller(state, sender);
    if (channel === 'whisper') {
      const whisper = state.activeWhispers.find(({ seats }) => seats.includes(sender));
      return whisper?.seats ?? { refusal: 'That whisper has ended.' };
    }
    // Taken from the sender's own view, so that writing reveals no more than they know already. A
    // missing list means that the channel is not theirs; an empty one means an evil player who has
    // not been told of the others.
    const known = projectWaterTowerState(state, sender).evilInfo?.evilTeam;
    if (!known) return NOT_YOURS;
    if (known.length === 0)
      return { refusal: 'In a town this small, the evil players do not know each other.' };
    return known.map(({ seatIndex }) => seatIndex);
  },
  // A Storyteller who forfeits makes the mode automatic but leaves `stBoothSeat` as it was, so the
  // mode is asked first.
  booth: ({ storytellerMode, stBoothSeat }) => (storytellerMode === 'human' ? stBoothSeat : null),
};
