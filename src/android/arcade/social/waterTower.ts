// A Water Tower match as its players and Storyteller move it: actions, and the steps that deadlines make.

import type { Random } from '@/core/random';
import type { Pair } from '@/design/sentence';
import { numberedSeat, type Seat, type StepResult } from '../seats';
import { hasAnswered, nightPrompt, resolveNight, settleNight } from './waterTowerNight';
import {
  announce,
  changePhase,
  dealWaterTower,
  killPlayer,
  livingPlayers,
  noNomination,
  playerAt,
  type WaterTowerConfig,
  type WaterTowerNightItem,
  type WaterTowerPlayer,
  type WaterTowerState,
} from './waterTowerState';

export { createWaterTowerLobby } from './waterTowerState';

/**
 * No player sits here, and it counts as the Storyteller only in a match run by a human one.
 */
export const STORYTELLER_SEAT = -1;

/** The first night. It settles at once when nobody is asked for anything. */
export function createInitialWaterTowerState(
  seats: readonly Seat[],
  config: WaterTowerConfig,
  now: number = Date.now(),
  random: Random = Math.random,
): WaterTowerState {
  const state = dealWaterTower(seats, config, now, random);
  // False means that time is not up: players who are asked something get the chance to answer.
  // Only stepPhase passes true.
  settleNight(state, now, false, random);
  return state;
}

/** What the table screen sends. Some actions have a second name, which the rules take as well. */
export type WaterTowerMove =
  | { action: 'submit_night_action'; targetSeats: Seat[] }
  | { action: 'nominate' | 'marksman_shot' | 'start_whisper'; targetSeat: Seat }
  | { action: 'cast_vote'; vote: boolean }
  | { action: 'ready_for_nominations' | 'leave_whisper' | 'break_dawn' | 'advance_phase' }
  | { action: 'approve_night_item'; itemId: string }
  | { action: 'override_night_item'; itemId: string; text: string }
  | { action: 'set_reminder_token'; targetSeat: Seat; token: string; enabled: boolean }
  | { action: 'st_voice_booth'; targetSeat?: Seat | null; enabled: boolean };

/** An action's fields as they arrive, unchecked. */
export interface WaterTowerPayload {
  /**
   * Choices for the night come as targetSeats or targets; targetSeats wins when both are there.
   */
  targetSeats?: unknown;
  targets?: unknown;
  /**
   * From here to seat, five names for the same thing. applyWaterTowerAction takes the first that
   * is defined, in the order it lists them.
   */
  targetSeat?: unknown;
  recipientSeat?: unknown;
  nomineeSeat?: unknown;
  seatIndex?: unknown;
  seat?: unknown;
  /**
   * A vote may come under either name, and must be a real boolean.
   */
  vote?: unknown;
  yes?: unknown;
  itemId?: unknown;
  text?: unknown;
  resolution?: unknown;
  token?: unknown;
  enabled?: unknown;
}

interface Step {
  /**
   * A copy made for this one action. It can be written to freely, since a refusal throws it away.
   */
  state: WaterTowerState;
  /** None when the Storyteller acts. */
  actor: WaterTowerPlayer | undefined;
  storyteller: boolean;
  payload: WaterTowerPayload;
  /**
   * The seat as it was sent, kept beside the player it leads to, so that null can be told apart
   * from a field left out or a seat that does not exist.
   */
  targetSeat: unknown;
  target: WaterTowerPlayer | undefined;
  at: number;
  random: Random;
}

/** Writes into the state, or answers why not. */
type Action = (step: Step) => string | undefined;

const isWhispering = (state: WaterTowerState, seat: Seat) =>
  state.activeWhispers.some(({ seats }) => seats.includes(seat));

const submitNightAction: Action = ({ state, actor, payload, targetSeat, random, at }) => {
  const refusal = 'Choose valid targets for your night action.';
  // Nobody is prompted out of turn, so this also turns away the Storyteller and players with
  // nothing to choose.
  const prompt = actor && nightPrompt(state, actor);
  if (!prompt || hasAnswered(state, actor)) return refusal;
  // A lone seat counts as a list of one: 4 becomes [4].
  const single = targetSeat === undefined ? undefined : [targetSeat];
  const chosen = payload.targetSeats ?? payload.targets ?? single;
  // The count must match exactly and no seat may come twice: [3, 3] has the right length for two
  // targets but only one distinct seat. An empty list passes when the prompt asks for none.
  const valid =
    Array.isArray(chosen) &&
    chosen.length === prompt.targetCount &&
    new Set(chosen).size === chosen.length &&
    chosen.every((seat) => prompt.eligibleSeats.includes(seat));
  if (!valid) return refusal;
  state.nightActions[actor.seatIndex] = [...chosen];
  // Tried after each answer, as any of them may be the last one the night was waiting for.
  settleNight(state, at, false, random);
};

/**
 * Being ready only leads to an announcement; it neither changes the phase nor shortens the day.
 */
const readyForNominations: Action = ({ state, actor, at }) => {
  if (!actor?.alive || state.phase !== 'day')
    return 'Only living players can mark themselves ready during the day.';
  // Saying it twice is accepted quietly and does not repeat the announcement.
  if (state.readySeats.includes(actor.seatIndex)) return;
  state.readySeats.push(actor.seatIndex);
  if (livingPlayers(state).every(({ seatIndex }) => state.readySeats.includes(seatIndex)))
    announce(state, ['All living players are ready for nominations.', 'كل الأحياء جاهزين للترشيح.'], at);
};

/**
 * In one day a player may nominate once and be nominated once; beginDay clears both lists.
 */
const nominate: Action = ({ state, actor, target, at }) => {
  const available =
    actor?.alive &&
    target?.alive &&
    state.phase === 'day' &&
    !state.nominatorSeats.includes(actor.seatIndex) &&
    !state.nominatedSeats.includes(target.seatIndex);
  if (!available) return 'That nomination is unavailable.';
  const [nominatorSeat, nomineeSeat] = [actor.seatIndex, target.seatIndex];
  state.nominatorSeats.push(nominatorSeat);
  state.nominatedSeats.push(nomineeSeat);
  // Must come before the nomination is filled in, which copies the deadline that this sets.
  changePhase(state, 'nomination_vote', at);
  // Spreading the old nomination keeps who is on the block and with how many votes, for closeVote
  // to compare with.
  state.nomination = {
    ...state.nomination,
    nominatorSeat,
    nomineeSeat,
    votes: {},
    closesAt: state.phaseDeadlineAt,
  };
  const seats = { seat: numberedSeat(nominatorSeat), other: numberedSeat(nomineeSeat) };
  announce(state, ['{seat} nominated {other}.', '{seat} رشّح {other}.', seats], at);
};

const castVote: Action = ({ state, actor, payload, at }) => {
  // A vote of false is kept, because only null or undefined falls through to the second name.
  const vote = payload.vote ?? payload.yes;
  const { votes } = state.nomination;
  // The dead may vote until they have spent their one yes.
  const mayVote = (player: WaterTowerPlayer) => player.alive || !player.ghostVoteUsed;
  const available =
    actor && state.phase === 'nomination_vote' && mayVote(actor) && votes[actor.seatIndex] === undefined;
  if (!available || typeof vote !== 'boolean') return 'Your vote is unavailable.';
  const voters = state.players.filter(mayVote);
  votes[actor.seatIndex] = vote;
  // A no costs the dead nothing, so they can still vote on a later nomination.
  if (vote && !actor.alive) actor.ghostVoteUsed = true;
  // Waits for the dead who can still vote as well as the living; whoever stays silent is passed
  // over when the deadline closes the vote.
  if (voters.every(({ seatIndex }) => votes[seatIndex] !== undefined)) closeVote(state, at);
};

/**
 * Open to anybody who believes to be the Marksman, so the Deluded can take the shot without being
 * found out by a refusal.
 */
const marksmanShot: Action = ({ state, actor, target, at }) => {
  const available =
    actor?.alive &&
    actor.perceivedRole === 'marksman' &&
    !actor.usedDayAbility &&
    target?.alive &&
    state.phase === 'day';
  if (!available) return 'The Marksman ability is unavailable.';
  // Spent before the result is known: a miss uses up the ability too.
  actor.usedDayAbility = true;
  const seats = { seat: numberedSeat(actor.seatIndex), other: numberedSeat(target.seatIndex) };
  announce(state, ['{seat} used the Marksman ability on {other}.', '{seat} أطلق على {other}.', seats], at);
  // A deluded or poisoned shooter gets the same public line as one who hit the wrong player, so
  // the table cannot tell why it failed.
  const works = actor.trueRole !== 'deluded' && actor.seatIndex !== state.poisonedSeat;
  if (works && target.trueRole === 'phantom') killPlayer(state, target, 'marksman', at);
  else announce(state, ['The shot had no effect.', 'الطلقة ما أثّرت.'], at);
};

/**
 * Each player can be in one whisper at a time, and none can start at night or during its review.
 */
const startWhisper: Action = ({ state, actor, target, at }) => {
  const available =
    actor &&
    target &&
    actor !== target &&
    ['dawn', 'day', 'nomination_vote', 'dusk'].includes(state.phase) &&
    !isWhispering(state, actor.seatIndex) &&
    !isWhispering(state, target.seatIndex);
  if (!available) return 'That whisper is unavailable.';
  const seats: [Seat, Seat] = [actor.seatIndex, target.seatIndex];
  // Sorted on a copy, so the id does not depend on who began: seats 5 and 2 give "2-5". The
  // announcement still names the starter first.
  const id = [...seats].sort((a, b) => a - b).join('-');
  state.activeWhispers.push({ id, seats });
  const pair = { seat: numberedSeat(seats[0]), other: numberedSeat(seats[1]) };
  announce(state, ['{seat} stepped aside with {other}.', '{seat} راح على جنب مع {other}.', pair], at);
};

const leaveWhisper: Action = ({ state, actor }) => {
  if (!actor) return 'Only players can leave whispers.';
  // Ends the whisper for both players. Leaving when in none is no error.
  state.activeWhispers = state.activeWhispers.filter(({ seats }) => !seats.includes(actor.seatIndex));
  if (state.stBoothSeat === actor.seatIndex) state.stBoothSeat = null;
};

/**
 * The second night's item for seat 6 is "night-2-6".
 */
export const nightItemId = (state: WaterTowerState, { seatIndex }: WaterTowerNightItem): string =>
  `night-${state.dayNumber}-${seatIndex}`;

/** The item under review, or why there is none. */
function reviewed({ state, storyteller, target, payload }: Step): WaterTowerNightItem | string {
  if (!storyteller || state.phase !== 'night_review')
    return 'Only the Storyteller can review night resolutions.';
  // A target seat decides when there is one; the item's id is compared only without it.
  const item = state.grimoireQueue.find((candidate) =>
    target ? candidate.seatIndex === target.seatIndex : nightItemId(state, candidate) === payload.itemId,
  );
  return item ?? 'Resolution not found.';
}

const approveNightItem: Action = (step) => {
  const item = reviewed(step);
  if (typeof item === 'string') return item;
  // An override made earlier survives a later approval.
  item.resolution ??= item.suggestedResolution;
  item.approved = true;
};

const overrideNightItem: Action = (step) => {
  const item = reviewed(step);
  if (typeof item === 'string') return item;
  const { kind, targetSeat: suggestedSeat } = item.suggestedResolution;
  const { resolution, text: plainText } = step.payload;
  // A resolution object without a target means no target at all, whereas plain text keeps the
  // suggested one.
  const { text, targetSeat = null } =
    typeof resolution === 'object' && resolution !== null
      ? (resolution as { text?: unknown; targetSeat?: unknown })
      : { text: plainText, targetSeat: suggestedSeat };
  const validText = typeof text === 'string' && text.length <= 500 && text.trim() !== '';
  const newTarget = playerAt(step.state, targetSeat);
  // A new target must be a living player, and a resolution that only informs cannot take one.
  const validTarget = targetSeat === null || (newTarget?.alive && kind !== 'info');
  if (!validText || !validTarget) return 'Invalid resolution override.';
  // The kind stays as suggested: an override changes the words and the target, not what sort of
  // result it is.
  item.resolution = { kind, text: text.trim(), targetSeat: newTarget?.seatIndex ?? null };
  item.approved = true;
};

const TOKENS_KEPT = 20;

/**
 * Tokens are compared after trimming, so " odd " and "odd" are one token, held once.
 */
const setReminderToken: Action = ({ storyteller, target, payload: { token, enabled } }) => {
  const valid = typeof token === 'string' && token.length <= 80 && token.trim() !== '';
  if (!storyteller || !target || !valid) return 'Supply a valid Storyteller reminder token.';
  const text = token.trim();
  // Only an explicit false removes a token; with the field left out, the token is added.
  if (enabled === false) target.reminderTokens = target.reminderTokens.filter((held) => held !== text);
  else if (!target.reminderTokens.includes(text))
    target.reminderTokens = [...target.reminderTokens, text].slice(-TOKENS_KEPT);
};

const breakDawn: Action = ({ state, storyteller, at }) => {
  if (!storyteller || state.phase !== 'night_review') return 'Dawn can only break after night review.';
  resolveNight(state, at);
};

const advancePhase: Action = ({ state, storyteller, at, random }) => {
  // Does not look at the deadline: the phase ends now, just as if its time had run out.
  if (!storyteller) return 'Only the Storyteller can advance the phase.';
  stepPhase(state, at, random);
};

/**
 * Closing needs no target. Opening needs a real player, or null to empty the booth; a seat left
 * out or unknown is refused.
 */
const voiceBooth: Action = ({ state, storyteller, target, targetSeat, payload }) => {
  const closes = payload.enabled === false;
  if (!storyteller || !(target || targetSeat === null || closes))
    return 'Select a player for the Storyteller booth.';
  state.stBoothSeat = closes ? null : (target?.seatIndex ?? null);
};

/**
 * A Map finds only the names listed here, where a plain object would also answer to inherited ones
 * such as "constructor".
 */
const ACTIONS = new Map<string, Action>([
  ['submit_night_action', submitNightAction],
  ['ready_for_nominations', readyForNominations],
  ['nominate', nominate],
  ['vote', castVote],
  ['cast_vote', castVote],
  ['marksman_shot', marksmanShot],
  ['use_day_ability', marksmanShot],
  ['start_whisper', startWhisper],
  ['claim_whisper', startWhisper],
  ['leave_whisper', leaveWhisper],
  ['approve_night_item', approveNightItem],
  ['approve_resolution', approveNightItem],
  ['override_night_item', overrideNightItem],
  ['override_resolution', overrideNightItem],
  ['set_reminder_token', setReminderToken],
  ['break_dawn', breakDawn],
  ['advance_phase', advancePhase],
  ['st_voice_booth', voiceBooth],
]);

/**
 * Carries over plain data only: a Map, a Date or a field set to undefined would not come through
 * as it was, so the state must hold none that matter.
 */
const copyOf = (state: WaterTowerState): WaterTowerState => JSON.parse(JSON.stringify(state));

export function applyWaterTowerAction(
  state: WaterTowerState,
  seat: Seat,
  action: string,
  payload: WaterTowerPayload = {},
  at: number = Date.now(),
  random: Random = Math.random,
): StepResult<WaterTowerState> {
  const refuse = (error: string) => ({ state, error });
  if (state.phase === 'finished' || state.phase === 'lobby') return refuse('The match is inactive.');
  // The moment of the deadline belongs to the next phase: with a deadline of 50,000, an action at
  // 49,999 is taken and one at 50,000 is refused, while advanceWaterTowerIfDue steps from 50,000
  // on.
  if (state.phaseDeadlineAt !== null && at >= state.phaseDeadlineAt) return refuse('The phase has expired.');

  const next = copyOf(state);
  const actor = playerAt(next, seat);
  const storyteller = seat === STORYTELLER_SEAT && state.storytellerMode === 'human';
  if (!actor && !storyteller) return refuse('You are not playing in this match.');
  const act = ACTIONS.get(action);
  if (!act) return refuse('Invalid Water Tower action.');

  // The default covers a payload left out, but not one sent as null.
  const fields = payload ?? {};
  // Null counts as an answer here, which is how the Storyteller's booth can be emptied.
  const targetSeat = [
    fields.targetSeat,
    fields.recipientSeat,
    fields.nomineeSeat,
    fields.seatIndex,
    fields.seat,
  ].find((value) => value !== undefined);
  const target = playerAt(next, targetSeat);
  const error = act({ state: next, actor, storyteller, payload: fields, targetSeat, target, at, random });
  return error ? refuse(error) : { state: next };
}

/** One step for a phase whose time is up, however long ago that was. */
export function advanceWaterTowerIfDue(
  state: WaterTowerState,
  now: number = Date.now(),
  random: Random = Math.random,
): WaterTowerState {
  // The same object comes back when nothing is due, so a caller can tell by identity that no step
  // was made.
  if (state.phaseDeadlineAt === null || now < state.phaseDeadlineAt) return state;
  const next = copyOf(state);
  // The next phase is timed from now, not from the missed deadline, so a match left alone for long
  // does not rush through its phases.
  stepPhase(next, now, random);
  return next;
}

/** From the current phase to the next; lobbies and finished matches have none. */
function stepPhase(state: WaterTowerState, now: number, random: Random): void {
  // Time is up, so the night no longer waits and missing answers are drawn.
  if (state.phase === 'night') settleNight(state, now, true, random);
  else if (state.phase === 'night_review') resolveNight(state, now);
  else if (state.phase === 'dawn') beginDay(state, now);
  else if (state.phase === 'day') enterDusk(state, now);
  else if (state.phase === 'nomination_vote') closeVote(state, now);
  else if (state.phase === 'dusk') beginNight(state, now, random);
}

function beginDay(state: WaterTowerState, now: number): void {
  changePhase(state, 'day', now);
  // Remembered apart, because each vote puts its own deadline in the phase's place.
  state.dayDeadlineAt = state.phaseDeadlineAt;
  state.nomination = noNomination();
  state.nominatedSeats = [];
  state.nominatorSeats = [];
  state.readySeats = [];
}

function beginNight(state: WaterTowerState, now: number, random: Random): void {
  state.dayNumber += 1;
  // Last night's answers have to go before the night is settled below, or they would count as
  // tonight's.
  state.nightActions = {};
  state.grimoireQueue = [];
  state.protectedSeat = null;
  changePhase(state, 'night', now);
  // Goes straight on when nobody is asked for anything.
  settleNight(state, now, false, random);
}

function closeVote(state: WaterTowerState, at: number): void {
  const { nomination } = state;
  const yes = Object.values(nomination.votes).filter(Boolean).length;
  // At least half of the living, rounded up: three for five or six of them. A yes from the dead
  // counts, though they do not raise the bar.
  if (yes >= Math.ceil(livingPlayers(state).length / 2)) {
    // Only a higher count takes the block, and a tie empties it while the count stays: after two
    // nominations with three votes each, a third needs four.
    if (yes > nomination.onTheBlockVotes) {
      nomination.onTheBlockSeat = nomination.nomineeSeat;
      nomination.onTheBlockVotes = yes;
    } else if (yes === nomination.onTheBlockVotes) nomination.onTheBlockSeat = null;
  }
  const line: Pair = [
    yes === 1 ? 'The nomination received {yes} vote.' : 'The nomination received {yes} votes.',
    'أصوات الترشيح: {yes}.',
    { yes },
  ];
  announce(state, line, at);
  // The block and its count carry over to the day's next nomination; the rest is reset.
  state.nomination = { ...nomination, closesAt: null, nomineeSeat: null, nominatorSeat: null, votes: {} };
  // Back to the same day: votes do not lengthen it.
  state.phase = 'day';
  // Done by hand, along with the deadline, as the phase is put back without changePhase.
  state.turnCount += 1;
  state.stBoothSeat = null;
  state.phaseDeadlineAt = state.dayDeadlineAt;
  // The vote may have outlasted the day, which then ends in this same step.
  if (state.dayDeadlineAt !== null && at >= state.dayDeadlineAt) enterDusk(state, at);
}

function enterDusk(state: WaterTowerState, at: number): void {
  changePhase(state, 'dusk', at);
  const condemned = playerAt(state, state.nomination.onTheBlockSeat);
  // Somebody on the block may have died since, by the Marksman's shot for one, and is not executed
  // again.
  if (condemned?.alive) {
    state.executedSeat = condemned.seatIndex;
    killPlayer(state, condemned, 'execution', at);
  } else {
    state.executedSeat = null;
    announce(state, ['The day ended without an execution.', 'خلص اليوم بدون إعدام.'], at);
  }
}
