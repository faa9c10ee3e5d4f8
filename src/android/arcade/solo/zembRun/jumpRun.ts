// The platformer's clockwork: wall time in, fixed steps of a sixtieth of a second out.
import type { Difficulty } from '../../difficulty';
import { isSolid, overlaps, overlapsAcross, sweepX, sweepY, tileAt, touchesTile } from './collision';
import { stepEnemies, touchEnemies } from './enemies';
import { cameraTarget, hurtPlayer, JUMP_BUFFER, RELEASE_CUT, stepPlayer } from './player';
import { award, burst, collectCoin, stepEffects } from './scoring';
import { JUMP_RUN_STAGES, lanternOf } from './stages';
import { EPS, GRAVITY, type JumpRunInput, type JumpRunState, MAX_FALL, STEP, startJumpRun } from './state';

export { startJumpRun };

/** After a longer frame the game slows down rather than skip ahead. */
const MAX_FRAME = 0.1;
/**
 * Sizes and reach are in tiles, speeds in tiles a second, times in seconds.
 */
const ITEM_SIZE = 0.68;
const STAR_BOUNCE = 8;
const STAR_TIME = 8;
const COIN_REACH = 0.32;

/** Platforms swing, and carry the hero who stands on one. */
function stepPlatforms(state: JumpRunState): void {
  const { player, platforms } = state;
  const feet = player.y + player.h;
  // The ridden platform has to be found before any of them moves; afterwards its top no longer
  // matches the hero's feet.
  const ridden = player.grounded
    ? platforms.find((platform) => Math.abs(platform.y - feet) <= EPS && overlapsAcross(player, platform))
    : undefined;
  for (const platform of platforms) {
    const { x, y } = platform;
    // 0.03 a step is 1.8 radians a second, so a full swing takes about 3.5 s.
    platform.phase += 0.03;
    const offset = Math.sin(platform.phase) * platform.span;
    if (platform.axis === 'h')
      platform.x = Math.min(state.cols - platform.w, Math.max(0, platform.originX + offset));
    else platform.y = platform.originY + offset;
    // The speed comes from the way really covered. A platform held back at the edge of the stage
    // gets 0 there and does not push its rider on.
    platform.vx = (platform.x - x) / STEP;
    platform.vy = (platform.y - y) / STEP;
  }
  if (!ridden) return;
  // The rider is swept rather than set, so a wall or ceiling can stop him while the platform moves
  // on.
  player.x = sweepX(state, player, ridden.vx * STEP);
  player.y = sweepY(state, player, ridden.vy * STEP, false).y;
}

function stepPickups(state: JumpRunState): void {
  const { player } = state;
  for (const coin of state.worldCoins) {
    if (coin.collected) continue;
    // A coin's position is its middle, unlike that of items and hero, which is the upper left
    // corner.
    const box = { x: coin.x - COIN_REACH, y: coin.y - COIN_REACH, w: 2 * COIN_REACH, h: 2 * COIN_REACH };
    if (!overlaps(player, box)) continue;
    coin.collected = true;
    collectCoin(state, coin.x, coin.y);
  }
  for (const item of state.items) {
    if (item.collected) continue;
    const box = { x: item.x, y: item.y, w: ITEM_SIZE, h: ITEM_SIZE };
    const wanted = item.x + item.vx * STEP;
    box.x = sweepX(state, box, item.vx * STEP);
    // Falling short of the wanted place means a wall was in the way, and the item turns round.
    if (Math.abs(box.x - wanted) > EPS) item.vx = -item.vx;
    item.vy = Math.min(MAX_FALL, item.vy + GRAVITY);
    const { y, cells, landed } = sweepY(state, box, item.vy * STEP, true);
    // A star that lands leaves the ground again at 8 tiles a second; a landed item of another kind
    // loses its fall speed.
    if (landed || cells.length > 0) item.vy = landed && item.kind === 'star' ? -STAR_BOUNCE : 0;
    box.y = y;
    item.x = box.x;
    item.y = y;
    // An item that fell out of the stage is retired by the same flag, without points or event.
    if (item.y > state.rows + 1) {
      item.collected = true;
    } else if (overlaps(player, box)) {
      item.collected = true;
      // Only the flag changes here. The height follows in later steps, once there is room for it.
      if (item.kind === 'super') player.isSuper = true;
      else player.invincibleTimer = STAR_TIME;
      award(state, 1000, item.x + ITEM_SIZE / 2, item.y);
      burst(state, 'star', item.x + ITEM_SIZE / 2, item.y, 4);
      state.events.push('powerUp');
    }
  }
}

function lightCheckpoint(state: JumpRunState): void {
  if (state.checkpointLit) return;
  const { col, row } = lanternOf(state.level);
  // The zone is one column wide and reaches from 3.5 tiles above the lantern's row to its floor,
  // so a hero jumping past lights it too.
  if (!overlaps(state.player, { x: col, y: row - 3.5, w: 1, h: 4.5 })) return;
  state.checkpointLit = true;
  // Sets a small hero, 0.72 by 0.8, in the middle of the column with his feet on the floor: column
  // 53 and row 12 give 53.14 and 12.2.
  state.checkpointX = col + 0.14;
  state.checkpointY = row + 0.2;
  state.events.push('checkpoint');
}

function starsFor({ tookDamageInStage, timeLeft }: JumpRunState): number {
  // Three stars need both no damage and 60 s left, one star both damage and less than 45 s. A hero
  // unhurt with 20 s left still gets two.
  if (!tookDamageInStage && timeLeft >= 60) return 3;
  return tookDamageInStage && timeLeft < 45 ? 1 : 2;
}

function grabFlag(state: JumpRunState): void {
  const { player, flagCol, flagTopRow: top } = state;
  let bottom = top + 1;
  // The pole ends on the first solid tile below its top, or at the end of the stage. It is at
  // least one tile long, so the division below is never by zero.
  while (bottom < state.rows && !isSolid(tileAt(state, flagCol, bottom))) bottom += 1;
  if (!overlaps(player, { x: flagCol + 0.42, y: top, w: 0.16, h: bottom - top })) return;
  // The hero's middle counts, clamped to the pole. With the pole from 3 to 13 and a grab at 8, the
  // height is worth 500 of 1000.
  const grab = Math.min(bottom, Math.max(top, player.y + player.h / 2));
  const height = Math.floor(((bottom - grab) / (bottom - top)) * 1000);
  state.flagGrabY = grab;
  award(state, Math.floor(state.timeLeft) * 10 + height, flagCol, grab);
  state.lastStageStars = starsFor(state);
  state.phase = state.level === JUMP_RUN_STAGES.length ? 'victory' : 'stageClear';
  state.events.push(state.phase);
  player.vx = 0;
  player.vy = 0;
}

function step(state: JumpRunState, input: JumpRunInput, difficulty: Difficulty): void {
  // Effects run in each phase that gets here, so particles and popups play out after the flag
  // while the rest stands still.
  stepEffects(state);
  if (state.phase !== 'playing') return;
  state.timeLeft -= STEP;
  if (state.timeLeft <= EPS) {
    state.timeLeft = 0;
    // `true` makes the hit count in spite of a star or a recent hurt. The step ends here, because
    // the hero may already be back at his checkpoint.
    hurtPlayer(state, true);
    return;
  }
  stepPlatforms(state);
  // Where the feet were before the move, and whether the hero was falling, go to `touchEnemies`
  // below; both are taken before enemies and pickups have had their turn.
  const feetBefore = stepPlayer(state, input);
  const { player } = state;
  if (player.y > state.rows) {
    hurtPlayer(state, true);
    return;
  }
  // Lava ends the step only if the hit counts; otherwise the hero wades on.
  if (touchesTile(state, player, (tile) => tile === '~') && hurtPlayer(state)) return;
  const falling = !player.grounded && player.vy > 0;
  stepEnemies(state, difficulty);
  stepPickups(state);
  if (touchEnemies(state, feetBefore, falling)) return;
  lightCheckpoint(state);
  grabFlag(state);
  // The camera covers 15 percent of the remaining way in each step: 2 tiles off becomes 1.7.
  state.cameraX += (cameraTarget(state) - state.cameraX) * 0.15;
}

/**
 * One level deep, which is enough for flat records. `tiles` is not copied by the tick, so code
 * that changes a tile has to bring its own array.
 */
const copies = <T extends object>(records: readonly T[]): T[] => records.map((record) => ({ ...record }));

/** The state after `dt` seconds of wall time with these buttons held; the given state stays as it is. */
export function tickJumpRun(
  state: JumpRunState,
  input: JumpRunInput,
  dt: number,
  difficulty: Difficulty,
): JumpRunState {
  const next: JumpRunState = { ...state, events: [] };
  // Written as a range that must hold, so that NaN fails it as well.
  if (state.phase === 'paused' || state.phase === 'gameOver' || !(dt >= 0 && dt < Infinity)) return next;
  next.accumulator = Math.min(MAX_FRAME, next.accumulator + dt);
  if (state.phase === 'playing') {
    next.player = { ...state.player };
    // Presses and releases are read before the check for a full step. Otherwise a tap between two
    // steps would be lost.
    if (input.jumpHeld && !state.prevJumpHeld) next.jumpBufferTimer = JUMP_BUFFER;
    if (!input.jumpHeld && state.prevJumpHeld && next.player.vy < 0) next.player.vy *= RELEASE_CUT;
    next.prevJumpHeld = input.jumpHeld;
  }
  // Without a full step the lists are shared with the old state, which is fine as nothing writes
  // to them. EPS lets a sum that rounding left just short of a step count as one.
  if (next.accumulator + EPS < STEP) return next;

  next.enemies = copies(state.enemies);
  next.worldCoins = copies(state.worldCoins);
  next.items = copies(state.items);
  next.platforms = copies(state.platforms);
  next.bumps = copies(state.bumps);
  next.particles = copies(state.particles);
  next.popups = copies(state.popups);
  while (next.accumulator + EPS >= STEP && next.phase !== 'gameOver') {
    next.accumulator = Math.max(0, next.accumulator - STEP);
    step(next, input, difficulty);
  }
  return next;
}

export function togglePauseJumpRun(state: JumpRunState): JumpRunState {
  if (state.phase !== 'playing' && state.phase !== 'paused') return state;
  const phase = state.phase === 'playing' ? 'paused' : 'playing';
  // Dropping the leftover time and the buffered press keeps a jump from before the pause from
  // going off after it. `prevJumpHeld` stays, so a button held all along is no new press.
  return { ...state, phase, events: [], accumulator: 0, jumpBufferTimer: 0 };
}

/** On to the next stage, with the points, coins, lives and size of the run so far. */
export function advanceJumpRunStage(state: JumpRunState, difficulty: Difficulty): JumpRunState {
  if (state.phase !== 'stageClear' || state.level >= JUMP_RUN_STAGES.length) return state;
  // Whatever is not carried over below comes fresh from `startJumpRun`, such as the clock, the
  // tiles and the hero's place.
  const next = startJumpRun(difficulty, state.level + 1);
  return {
    ...next,
    score: state.score,
    coins: state.coins,
    lives: state.lives,
    lastStageStars: state.lastStageStars,
    player: { ...next.player, isSuper: state.player.isSuper },
  };
}
