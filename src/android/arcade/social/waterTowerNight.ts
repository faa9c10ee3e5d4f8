// The night: who is asked for what, what the answers come to, and what has happened by dawn.

import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';
import { inWords, numberedSeat, type Seat } from '../seats';
import {
  ROLE_IDS,
  rolesOfKind,
  WATER_TOWER_ROLES,
  type WaterTowerKind,
  type WaterTowerRoleId,
} from './waterTowerRoles';
import {
  announce,
  changePhase,
  isEvil,
  killPlayer,
  livingPlayers,
  notePrivately,
  playerAt,
  tell,
  type WaterTowerNightItem,
  type WaterTowerPlayer,
  type WaterTowerResolution,
  type WaterTowerState,
} from './waterTowerState';

/**
 * Runs a night from question to dawn: it works out which living players owe an answer, turns the
 * answers into a queue of suggested outcomes and then applies that queue. Answers sit in
 * nightActions by seat; the poisoned, the protected and the victim are worked out from them on
 * demand. settleNight waits for open questions, or has chance answer them, and fills
 * grimoireQueue; resolveNight follows at once unless a human Storyteller reviews first. Prompts go
 * by the role a player believes in, effects by the true role, so a Deluded "Warden" is asked but
 * protects nobody.
 */
export interface WaterTowerNightPrompt {
  /** The role the player believes in. */
  roleId: WaterTowerRoleId;
  kind: 'pick_two' | 'pick_one' | 'ack';
  prompt: string;
  /**
   * Empty for an acknowledgement. For the Oracle and the Watchman it also holds the seats of the
   * dead.
   */
  eligibleSeats: Seat[];
  canPickSelf: boolean;
  /**
   * Zero for an acknowledgement, so a drawn answer to it becomes an empty list.
   */
  targetCount: number;
}

/**
 * Tests for a missing entry, not for an empty one: an acknowledgement is an empty list and has to
 * count as answered, or the night would stay open.
 */
export const hasAnswered = (state: WaterTowerState, player: WaterTowerPlayer): boolean =>
  state.nightActions[player.seatIndex] !== undefined;

/**
 * Gives the first seat only, so the Oracle's two have to be read from nightActions. Undefined
 * without a player, without an answer, or after a mere acknowledgement.
 */
const choiceOf = (state: WaterTowerState, player: WaterTowerPlayer | undefined): Seat | undefined =>
  player && state.nightActions[player.seatIndex]?.[0];

const livingWith = (state: WaterTowerState, trueRole: WaterTowerRoleId) =>
  livingPlayers(state).find((player) => player.trueRole === trueRole);

/**
 * Undefined while the Saboteur has not answered or no longer lives; it then equals no player's
 * seat, so nobody counts as poisoned.
 */
const tonightsPoison = (state: WaterTowerState) => choiceOf(state, livingWith(state, 'saboteur'));

/** Whom tonight's attack would kill, by the answers so far. */
export function predictedDeath(state: WaterTowerState): Seat | undefined {
  const phantom = livingWith(state, 'phantom');
  const target = choiceOf(state, phantom);
  // A poisoned Phantom kills nobody: if the Saboteur picks seat 4 and the Phantom in seat 4 picks
  // seat 1, seat 1 lives.
  if (target === undefined || tonightsPoison(state) === phantom?.seatIndex) return undefined;
  return protectedTonight(state) === target ? undefined : target;
}

function protectedTonight(state: WaterTowerState): Seat | undefined {
  const warden = livingWith(state, 'warden');
  // A poisoned Warden's answer stays on record but protects no one.
  return warden?.seatIndex === tonightsPoison(state) ? undefined : choiceOf(state, warden);
}

function targetCount(state: WaterTowerState, believed: WaterTowerRoleId): number {
  if (believed === 'oracle') return 2;
  if (believed === 'saboteur' || believed === 'watchman') return 1;
  // The first night has neither attack nor protection. Zero only means no seat to choose;
  // nightPrompt then checks whether an acknowledgement is due.
  return (believed === 'warden' || believed === 'phantom') && state.dayNumber > 1 ? 1 : 0;
}

function acknowledges(state: WaterTowerState, believed: WaterTowerRoleId): boolean {
  if (believed === 'empath') return true;
  // Without an execution there is no role to learn, so the Caretaker is not asked.
  if (believed === 'caretaker') return state.executedSeat !== null;
  return state.dayNumber === 1 && ['witness', 'scout', 'seer'].includes(believed);
}

/** The Watchman answers last: only then is it certain who dies. */
function watchmanIsAsked(state: WaterTowerState, player: WaterTowerPlayer): boolean {
  // These are the answers that predictedDeath rests on. Phantom and Warden get no question on the
  // first night, so they are not waited for then.
  const first = state.dayNumber > 1 ? ['saboteur', 'phantom', 'warden'] : ['saboteur'];
  const open = livingPlayers(state).some(
    (other) => first.includes(other.trueRole) && !hasAnswered(state, other),
  );
  // While one of those answers is open, settleNight is held up by that player, so the night cannot
  // end before the Watchman has had a turn.
  return !open && predictedDeath(state) === player.seatIndex;
}

export function nightPrompt(state: WaterTowerState, player: WaterTowerPlayer): WaterTowerNightPrompt | null {
  const roleId = player.perceivedRole;
  if (state.phase !== 'night' || !player.alive) return null;
  if (roleId === 'watchman' && !watchmanIsAsked(state, player)) return null;
  const count = targetCount(state, roleId);
  if (!count) {
    if (!acknowledges(state, roleId)) return null;
    const prompt = 'Acknowledge to receive your information at dawn.';
    return { roleId, kind: 'ack', prompt, eligibleSeats: [], canPickSelf: false, targetCount: 0 };
  }
  // The Oracle and the Watchman may also pick the dead; an attack, a protection or a poisoning
  // needs a living target.
  const onlyLiving = ['phantom', 'warden', 'saboteur'].includes(roleId);
  const eligibleSeats = state.players
    .filter((other) => other.alive || !onlyLiving)
    .filter((other) => roleId !== 'warden' || other !== player)
    .map(({ seatIndex }) => seatIndex);
  return {
    roleId,
    kind: count === 2 ? 'pick_two' : 'pick_one',
    prompt: WATER_TOWER_ROLES[roleId].ability,
    eligibleSeats,
    canPickSelf: eligibleSeats.includes(player.seatIndex),
    targetCount: count,
  };
}

/** The Deluded and the poisoned hear what is wrong, by fixed rules. */
const isMisled = (state: WaterTowerState, player: WaterTowerPlayer): boolean =>
  player.trueRole === 'deluded' || player.seatIndex === tonightsPoison(state);

/**
 * Turns 0 into 1, 1 into 2 and 2 into 0, so the count is wrong yet still possible. It fits counts
 * up to 2: an Empath has two neighbors, and three Evil players side by side make two pairs.
 */
const shifted = (count: number, misled: boolean) => (misled ? (count + 1) % 3 : count);

/** One of two players has a role of this kind. */
function pairText(state: WaterTowerState, player: WaterTowerPlayer, kind: WaterTowerKind): Pair | null {
  const isKind = (other: WaterTowerPlayer) => WATER_TOWER_ROLES[other.trueRole].kind === kind;
  // Players are in seat order, so this is the lowest seat with such a true role, the listener left
  // out.
  const real = state.players.find((other) => other !== player && isKind(other));
  const others = livingPlayers(state).filter((other) => other !== player);
  let named = real;
  let decoy = others.find((other) => other !== real);
  let role = real?.trueRole;
  if (isMisled(state, player)) {
    // Neither player named here is of the kind, so the statement is false whichever role goes with
    // it.
    [named, decoy] = others.filter((other) => !isKind(other));
    // Whoever hears that another one has their own role knows that they are misled.
    role = rolesOfKind(kind).find((id) => id !== real?.trueRole && id !== player.perceivedRole);
  }
  if (!named || !decoy || !role) return null;
  // Sorting by seat hides which of the two is the real one: a real seat 4 with decoy 0 reads as 0
  // or 4.
  const [low, high] = [named.seatIndex, decoy.seatIndex].sort((a, b) => a - b).map(numberedSeat);
  const values = { low, high, role: WATER_TOWER_ROLES[role].name };
  return ['{low} or {high} is the {role}.', 'واحد منهم هو الـ{role}: {low} أو {high}.', values];
}

function evilPairs(state: WaterTowerState): number {
  const living = livingPlayers(state);
  // The living form a ring, and each pair is counted at its first member. With five living, Evil
  // at positions 4 and 0 counts once, through (4 + 1) % 5 = 0.
  return living.filter((player, i) => isEvil(player) && isEvil(living[(i + 1) % living.length])).length;
}

function evilNeighbors(state: WaterTowerState, player: WaterTowerPlayer): number {
  const living = livingPlayers(state);
  const at = living.indexOf(player);
  // The dead are skipped, so neighbors shift as players die. The set keeps a single neighbor on
  // both sides from counting twice. The player has to be alive, or indexOf finds no place in the
  // ring.
  const beside = new Set([
    living[(at + living.length - 1) % living.length],
    living[(at + 1) % living.length],
  ]);
  beside.delete(player);
  return [...beside].filter(isEvil).length;
}

function roleName(state: WaterTowerState, listener: WaterTowerPlayer, subject: WaterTowerPlayer): string {
  // The first other role in table order: a misled listener hears Witness for everyone, and Scout
  // for the Witness.
  const wrong = ROLE_IDS.find((id) => id !== subject.trueRole) as WaterTowerRoleId;
  return WATER_TOWER_ROLES[isMisled(state, listener) ? wrong : subject.trueRole].name;
}

/** What the player learns tonight, if anything. */
function information(state: WaterTowerState, player: WaterTowerPlayer): Pair | null {
  const choice = choiceOf(state, player);
  const misled = isMisled(state, player);
  const firstNight = state.dayNumber === 1;
  switch (player.perceivedRole) {
    case 'witness':
      return firstNight ? pairText(state, player, 'townsfolk') : null;
    case 'scout':
      return firstNight ? pairText(state, player, 'minion') : null;
    case 'seer': {
      const count = shifted(evilPairs(state), misled);
      const pairs: Pair = [
        'There are {count} neighboring Evil pairs.',
        'عدد المرات اللي يجلس فيها شريرين جنب بعض: {count}.',
        { count },
      ];
      return firstNight ? pairs : null;
    }
    case 'empath': {
      const count = shifted(evilNeighbors(state, player), misled);
      return ['{count} of your living neighbors are Evil.', 'الأشرار من جيرانك الأحياء: {count}.', { count }];
    }
    case 'oracle': {
      if (choice === undefined) return null;
      const registers = state.nightActions[player.seatIndex].some(
        (seat) => seat === state.redHerringSeat || playerAt(state, seat)?.trueRole === 'phantom',
      );
      // Being misled flips the answer: a pair with the Phantom reads as "Neither", a pair without
      // Phantom or red herring as "At least one".
      return registers !== misled
        ? ['At least one registers as the Demon.', 'واحد منهم على الأقل يبان إنه الشيطان.']
        : ['Neither registers as the Demon.', 'ولا واحد منهم يبان إنه الشيطان.'];
    }
    case 'caretaker': {
      const executed = playerAt(state, state.executedSeat);
      if (!executed) return null;
      const role = roleName(state, player, executed);
      return ['The executed player was the {role}.', 'اللي انعدم كان الـ{role}.', { role }];
    }
    case 'watchman': {
      const chosen = playerAt(state, choice);
      // An answer alone earns nothing: the attack still has to kill this player by the final
      // answers.
      if (!chosen || predictedDeath(state) !== player.seatIndex) return null;
      const values = { seat: numberedSeat(chosen.seatIndex), role: roleName(state, player, chosen) };
      return ['{seat} is the {role}.', '{seat} هو الـ{role}.', values];
    }
    default:
      return null;
  }
}

const POISONED = inWords(['Poison selected.', 'تم اختيار المسموم.']);
const PROTECTED = inWords(['Protection selected.', 'تم اختيار المحمي.']);
const ATTACKED = inWords(['Night attack resolved.', 'انحسم هجوم الليل.']);

function suggestion(state: WaterTowerState, player: WaterTowerPlayer): WaterTowerResolution | null {
  const choice = choiceOf(state, player);
  const believed = player.perceivedRole;
  // Stands before the check of the day, because poisoning also happens on the first night.
  if (believed === 'saboteur' && choice !== undefined)
    return { kind: 'poison', ...POISONED, targetSeat: choice };
  // A foiled protection or attack still yields an item, with a null target.
  if (state.dayNumber > 1 && choice !== undefined) {
    if (believed === 'warden')
      return { kind: 'protect', ...PROTECTED, targetSeat: protectedTonight(state) ?? null };
    if (believed === 'phantom')
      return { kind: 'kill', ...ATTACKED, targetSeat: predictedDeath(state) ?? null };
  }
  const told = information(state, player);
  return told && { kind: 'info', ...inWords(told), targetSeat: null };
}

export function suggestedNight(state: WaterTowerState): WaterTowerNightItem[] {
  return livingPlayers(state).flatMap((player) => {
    const suggestedResolution = suggestion(state, player);
    if (!suggestedResolution) return [];
    const { seatIndex, perceivedRole: roleId } = player;
    return [{ seatIndex, roleId, suggestedResolution, resolution: null, approved: false }];
  });
}

/** Chance never has the Phantom strike its own side, unless nobody else lives: such a match would have no end. */
function drawnFrom(state: WaterTowerState, player: WaterTowerPlayer, eligible: Seat[]): Seat[] {
  if (player.trueRole !== 'phantom') return eligible;
  const others = eligible.filter((seat) => seat !== player.seatIndex);
  const good = others.filter((seat) => !isEvil(playerAt(state, seat)!));
  return good.length > 0 ? good : others;
}

/** Chance answers for whoever has not. */
function drawMissingAnswers(state: WaterTowerState, random: Random): void {
  const watchman = ({ perceivedRole }: WaterTowerPlayer) => perceivedRole === 'watchman';
  // Watchmen go last because their prompt depends on answers that this same loop may have just
  // written.
  const order = [...state.players.filter((player) => !watchman(player)), ...state.players.filter(watchman)];
  for (const player of order) {
    const prompt = nightPrompt(state, player);
    if (!prompt || hasAnswered(state, player)) continue;
    const eligible = drawnFrom(state, player, prompt.eligibleSeats);
    state.nightActions[player.seatIndex] = shuffled(eligible, random).slice(0, prompt.targetCount);
  }
}

/** Ends the night once every question is answered; `force` answers what is open. */
export function settleNight(
  state: WaterTowerState,
  now: number,
  force: boolean,
  random: Random = Math.random,
): void {
  // Without force, one open question leaves the state untouched. Call it only at night: in other
  // phases nightPrompt gives null, and nobody would count as open.
  if (force) drawMissingAnswers(state, random);
  else if (state.players.some((player) => nightPrompt(state, player) && !hasAnswered(state, player))) return;
  state.grimoireQueue = suggestedNight(state);
  // Beside last night's mark the Storyteller would take tonight's false clue for a slip, and the true one for a false.
  state.poisonedSeat = tonightsPoison(state) ?? null;
  if (state.storytellerMode === 'human') changePhase(state, 'night_review', now);
  else resolveNight(state, now);
}

export function resolveNight(state: WaterTowerState, now: number): void {
  // A Storyteller's replacement wins over the suggestion. The other items keep the text they were
  // queued with, even if the kill or the poison was changed.
  const resolved = state.grimoireQueue.map((item) => ({
    item,
    ...(item.resolution ?? item.suggestedResolution),
  }));
  const targetOf = (kind: WaterTowerResolution['kind']) =>
    resolved.find((resolution) => resolution.kind === kind)?.targetSeat ?? null;
  // Has to be set before killPlayer, which reads it to see whether a poisoned Heir is passed over.
  state.poisonedSeat = targetOf('poison');
  state.protectedSeat = targetOf('protect');

  for (const { item, kind, text, told, targetSeat } of resolved) {
    const player = playerAt(state, item.seatIndex);
    if (player && kind === 'info')
      tell(state, player, WATER_TOWER_ROLES[item.roleId].name, { text, told }, now);
    // Compared with null because seat 0 is a real target.
    const target = targetSeat === null ? '' : ` (${numberedSeat(targetSeat)})`;
    notePrivately(state, item.seatIndex, text + target, now);
  }

  // Comes after the notes, which record the phase they were written in, and before the death,
  // which may finish the match: a later change to dawn would overwrite that ending.
  changePhase(state, 'dawn', now);
  const victim = playerAt(state, targetOf('kill'));
  // Checked again because a replaced resolution may name a dead or protected player.
  if (victim?.alive && victim.seatIndex !== state.protectedSeat) killPlayer(state, victim, 'night', now);
  else announce(state, ['Dawn broke. No one died overnight.', 'طلع الفجر، وما مات أحد بالليل.'], now);
}
