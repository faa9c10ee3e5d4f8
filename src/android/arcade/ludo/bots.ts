/*
 * Plays Ludo for bots and for people whose time has run out. Each legal move gets a score from its
 * progress, the safety of both squares and the enemies nearby, and the best one is played. The
 * turn loops repeat single rolls and moves through the same rule functions that serve people. They
 * stop when the seat on turn may no longer be played for, when the match ends, when the steps run
 * out or when an action hands back the very same state.
 */
import type { Pair } from '@/design/sentence';
import { areTeammates, nextTurnDeadline, rollDieSecure, type Seat } from '../seats';
import {
  applyLudoMove,
  applyLudoRoll,
  draftOf,
  effectiveMoveSeat,
  getLegalTokenIndices,
  type LudoState,
  logEvent,
  withSeatInOrder,
} from './rules';
import {
  colorName,
  globalTrackIndex,
  LUDO_HOME_PROGRESS,
  LUDO_OUTER_MAX,
  LUDO_SAFE_GLOBAL,
  LUDO_TRACK_LENGTH,
  LUDO_YARD,
  progressAfter,
} from './track';

/**
 * Progress is kept beside the square because it tells when the enemy leaves the shared track and
 * how much it would lose by a capture.
 */
interface EnemyToken {
  square: number;
  progress: number;
  /** Two or more of a seat on one square cannot be captured. */
  alone: boolean;
}

function enemyTokens(state: LudoState, seat: Seat): EnemyToken[] {
  return state.activeSeats
    .filter((enemy) => enemy !== seat && !state.forfeitedSeats.includes(enemy))
    .filter((enemy) => !areTeammates(state, seat, enemy))
    .flatMap((enemy) => {
      // Tokens in the yard, in a home lane or at home have no shared square, so they neither
      // threaten nor can be captured.
      const onTrack = state.tokens[enemy].filter((progress) => globalTrackIndex(enemy, progress) !== null);
      // Within one seat equal progress means the same square, so comparing progress is enough to
      // find a pair.
      return onTrack.map((progress) => ({
        square: globalTrackIndex(enemy, progress)!,
        progress,
        alone: onTrack.filter((other) => other === progress).length === 1,
      }));
    });
}

/** One roll may bring the enemy onto the square, unless it turns into its home lane before. */
function threatens(enemy: EnemyToken, square: number): boolean {
  // Adding the length before the remainder keeps the distance positive across the end of the
  // track. From square 50 to square 3 it is 3 - 50 + 52 = 5.
  const distance = (square - enemy.square + LUDO_TRACK_LENGTH) % LUDO_TRACK_LENGTH;
  return distance >= 1 && distance <= 6 && enemy.progress + distance <= LUDO_OUTER_MAX;
}

/**
 * Owner is the seat whose tokens move, which may be the partner of the seat that rolled. Going
 * from 11 to 14 onto a lone enemy with progress 1 earns 14 × 1.4 = 19.6 for the way and 150 + 2 =
 * 152 for the capture.
 */
function scoreMove(owner: Seat, tokens: number[], from: number, dice: number, enemies: EnemyToken[]): number {
  const to = progressAfter(from, dice);
  const oldSquare = globalTrackIndex(owner, from);
  const newSquare = globalTrackIndex(owner, to);
  const isSafe = (square: number | null) => square !== null && LUDO_SAFE_GLOBAL.has(square);
  const isVulnerable = (square: number | null) => square !== null && !LUDO_SAFE_GLOBAL.has(square);
  // Counts the moving token too: 1 means it stands alone, and 2 means that its leaving strips a
  // companion of cover. The count for the new square holds only tokens already there.
  const ownOnOld = tokens.filter((progress) => progress === from).length;
  const ownOnNew = tokens.filter((progress) => progress === to).length;

  let score = to * 1.4;
  if (to === LUDO_HOME_PROGRESS) score += 200;
  if (from === LUDO_YARD) score += 95;
  if (from <= LUDO_OUTER_MAX && to > LUDO_OUTER_MAX) score += 80;
  if (isSafe(newSquare)) score += 65;
  if (isSafe(oldSquare)) score -= 18;
  if (isVulnerable(newSquare) && ownOnNew > 0) score += 35;
  if (isVulnerable(oldSquare) && ownOnOld === 2) score -= 24;

  let escapes = false;
  let exposed = false;
  for (const enemy of enemies) {
    if (isVulnerable(oldSquare) && ownOnOld === 1 && threatens(enemy, oldSquare!)) escapes = true;
    if (!isVulnerable(newSquare)) continue;
    // An enemy on the target square is either captured or, as part of a pair, earns nothing. It is
    // not asked whether it threatens, being at distance 0.
    if (enemy.square === newSquare) {
      if (enemy.alone) score += 150 + 2 * enemy.progress;
    } else if (ownOnNew === 0 && threatens(enemy, newSquare!)) {
      exposed = true;
    }
  }
  // Exposure counts once, however many enemies are in reach, and cancels the bonus for escaping:
  // fleeing into another danger gains nothing.
  if (exposed) return score - 45;
  return escapes ? score + 65 : score;
}

/**
 * Returns null outside the move phase or when no token can move. A single legal token is taken
 * without scoring. Among equal scores indexOf finds the first, so the choice is repeatable.
 */
export function chooseBotToken(state: LudoState, seat: Seat): number | null {
  const { dice } = state;
  if (state.phase !== 'move' || dice === null) return null;
  const legal = getLegalTokenIndices(state, seat, dice);
  if (legal.length <= 1) return legal[0] ?? null;

  const owner = effectiveMoveSeat(state, seat);
  const tokens = state.tokens[owner];
  const enemies = enemyTokens(state, owner);
  const scores = legal.map((index) => scoreMove(owner, tokens, tokens[index], dice, enemies));
  return legal[scores.indexOf(Math.max(...scores))];
}

/** One roll or one move for the seat on turn; the same state when there is nothing to do. */
function botAction(state: LudoState, roll: () => number, now: number, nameOf: (seat: Seat) => string) {
  const seat = state.turnSeat;
  // The die is drawn only in the roll phase, so a seeded source is not used up by moves.
  if (state.phase === 'roll') return applyLudoRoll(state, seat, roll(), now).state;
  const token = chooseBotToken(state, seat);
  return token === null ? state : applyLudoMove(state, seat, token, now, nameOf).state;
}

function playWhile(
  start: LudoState,
  mayAct: (state: LudoState) => boolean,
  maxSteps: number,
  act: (state: LudoState) => LudoState,
): LudoState {
  let state = start;
  for (let step = 0; step < maxSteps && state.phase !== 'finished' && mayAct(state); step += 1) {
    const next = act(state);
    // Without this check a refused action would be repeated until the steps ran out.
    if (next === state) break;
    state = next;
  }
  return state;
}

export function stepBotsIfNeeded(
  state: LudoState,
  botSeats: ReadonlySet<Seat>,
  roll: () => number = rollDieSecure,
  maxSteps = 40,
  now: number = Date.now(),
  nameOf: (seat: Seat) => string = colorName,
): LudoState {
  return playWhile(
    state,
    ({ turnSeat }) => botSeats.has(turnSeat),
    maxSteps,
    (current) => botAction(current, roll, now, nameOf),
  );
}

/** Plays the turn of a person whose time has run out, then the bots that follow. */
export function stepAwayHumanTurn(
  state: LudoState,
  botSeats: ReadonlySet<Seat>,
  name: string,
  now: number = Date.now(),
  roll: () => number = rollDieSecure,
  nameOf: (seat: Seat) => string = colorName,
): LudoState {
  if (state.phase === 'finished') return state;
  const seat = state.turnSeat;
  const away = draftOf(state);
  away.autoPlaySeats = withSeatInOrder(state.autoPlaySeats, seat);
  // Counted before the turn is played, starting from 0 for a seat that has no entry yet.
  away.missedTurns[seat] = (state.missedTurns[seat] ?? 0) + 1;

  // Goes on while the turn stays with this seat, so bonus rolls are played as well, up to ten
  // actions in all.
  const played = draftOf(
    playWhile(
      away,
      ({ turnSeat }) => turnSeat === seat,
      10,
      (current) => botAction(current, roll, now, nameOf),
    ),
  );
  // The winning line stays the last in the log, and no new deadline is set.
  if (played.phase === 'finished') return played;
  const told: Pair = ['Auto-played for {name} (away).', 'لعب تلقائي عن {name}.', { name }];
  logEvent(played, { seat, kind: 'auto', told });

  const next = draftOf(stepBotsIfNeeded(played, botSeats, roll, 40, now, nameOf));
  if (next.phase !== 'finished') next.turnDeadlineAt = nextTurnDeadline(next, now);
  return next;
}
