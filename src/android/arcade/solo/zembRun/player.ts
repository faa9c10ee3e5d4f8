// The hero: running, jumping, blocks bumped from below, and damage.
import { isSolid, overlapsAcross, sweepX, sweepY, touchesTile } from './collision';
import { award, burst, collectCoin, defeatEnemy } from './scoring';
import { VIEW_COLS } from './stages';
import {
  EPS,
  GRAVITY,
  type JumpRunInput,
  type JumpRunState,
  loadStage,
  MAX_FALL,
  SMALL_HEIGHT,
  STEP,
  SUPER_HEIGHT,
} from './state';

export const JUMP_BUFFER = 0.1;
/** What is left of an upward speed when the jump button is let go. */
export const RELEASE_CUT = 0.48;
const COYOTE = 0.09;
const JUMP_SPEED = 15.5;
const SPRING_SPEED = 19;
const WALK_SPEED = 5.6;
const RUN_SPEED = 8.8;
const SKID_SPEED = 3.5;
const HURT_TIME = 1.5;
const CLOCK_AFTER_TIME_OUT = 60;

export const countDown = (timer: number): number => Math.max(0, timer - STEP);

const toward = (value: number, target: number, by: number): number =>
  value < target ? Math.min(target, value + by) : Math.max(target, value - by);

const cameraOn = (x: number, cols: number): number =>
  Math.min(cols - VIEW_COLS, Math.max(0, x - 0.42 * VIEW_COLS));

/** Where the camera wants to stand. */
export const cameraTarget = ({ player, cols }: JumpRunState): number =>
  cameraOn(player.x + player.w / 2, cols);

/** Crouching and growing, with the feet where they are; a low ceiling keeps the hero small. */
function fitPlayer(state: JumpRunState, crouching: boolean): void {
  const { player } = state;
  const h = player.isSuper && !crouching ? SUPER_HEIGHT : SMALL_HEIGHT;
  if (h === player.h) return;
  const y = player.y + player.h - h;
  if (h > player.h && touchesTile(state, { ...player, y, h }, isSolid)) return;
  player.y = y;
  player.h = h;
}

function setTile(state: JumpRunState, cell: number, tile: string): void {
  const tiles = state.tiles.slice();
  tiles[cell] = tile;
  state.tiles = tiles;
}

function bumpBlock(state: JumpRunState, cell: number): void {
  const tile = state.tiles[cell];
  if (tile !== 'B' && tile !== '?' && tile !== 'P') return;
  const col = cell % state.cols;
  const row = Math.floor(cell / state.cols);
  const { isSuper } = state.player;
  if (tile === 'B' && isSuper) {
    setTile(state, cell, '.');
    award(state, 50, col + 0.5, row);
    burst(state, 'brick', col + 0.5, row + 0.5, 4);
    state.events.push('brickBreak');
  } else {
    state.bumps = state.bumps.filter((bump) => bump.col !== col || bump.row !== row);
    state.bumps.push({ col, row, timer: 0.18 });
    state.events.push('blockBump');
    if (tile !== 'B') setTile(state, cell, 'U');
    if (tile === '?') collectCoin(state, col + 0.5, row);
    if (tile === 'P')
      state.items.push({
        id: state.nextEntityId++,
        kind: isSuper ? 'star' : 'super',
        x: col + 0.16,
        y: row - 0.68,
        vx: 2.6,
        vy: -4.8,
        collected: false,
      });
  }
  for (const enemy of state.enemies)
    if (
      enemy.alive &&
      enemy.state !== 'squashed' &&
      Math.abs(enemy.y + enemy.h - row) <= 0.08 &&
      overlapsAcross(enemy, { x: col, w: 1 })
    )
      defeatEnemy(state, enemy);
}

/** Speeds up, slows down or skids on the ground, and steers in the air. */
function stride(state: JumpRunState, input: JumpRunInput): void {
  const { player } = state;
  const dir = input.left === input.right ? 0 : input.right ? 1 : -1;
  const wasSkidding = player.skidding;
  player.skidding = player.grounded && player.vx * dir < -SKID_SPEED;
  if (player.skidding && !wasSkidding) {
    state.events.push('skid');
    burst(state, 'dust', player.x + player.w / 2, player.y + player.h, 3);
  }
  if (dir === 0) {
    player.vx = toward(player.vx, 0, (player.grounded ? 33 : 8) * STEP);
  } else {
    player.facing = dir;
    const acceleration = !player.grounded ? 23 : input.runHeld ? 34 : 27;
    player.vx = toward(player.vx, dir * (input.runHeld ? RUN_SPEED : WALK_SPEED), acceleration * STEP);
  }
}

/** Jumps if that was asked for a moment ago, and the ground was there a moment ago. */
function jump(state: JumpRunState, isHeld: boolean): void {
  const { player } = state;
  if (state.jumpBufferTimer > EPS && state.coyoteTimer > EPS) {
    player.vy = -JUMP_SPEED * (isHeld ? 1 : RELEASE_CUT);
    player.grounded = false;
    state.coyoteTimer = 0;
    state.jumpBufferTimer = 0;
    state.events.push('jump');
  }
  state.jumpBufferTimer = countDown(state.jumpBufferTimer);
}

/** Rises or falls until something is met: the ground, a spring, or blocks overhead. */
function riseOrFall(state: JumpRunState): void {
  const { player } = state;
  player.vy = Math.min(MAX_FALL, player.vy + GRAVITY);
  const { y, cells, landed } = sweepY(state, player, player.vy * STEP, true);
  player.y = y;
  player.grounded = landed;
  if (!landed && cells.length === 0) return;
  player.vy = 0;
  if (!landed) {
    for (const cell of cells) bumpBlock(state, cell);
    return;
  }
  state.stompCombo = 0;
  if (cells.some((cell) => state.tiles[cell] === '^')) {
    player.vy = -SPRING_SPEED;
    player.grounded = false;
    state.coyoteTimer = 0;
    state.events.push('spring');
  }
}

/** Answers where the feet were before the hero rose or fell. */
export function stepPlayer(state: JumpRunState, input: JumpRunInput): number {
  const { player } = state;
  fitPlayer(state, input.down);
  player.hurtTimer = countDown(player.hurtTimer);
  player.invincibleTimer = countDown(player.invincibleTimer);
  state.coyoteTimer = player.grounded ? COYOTE : countDown(state.coyoteTimer);

  stride(state, input);
  jump(state, input.jumpHeld);
  const wanted = player.x + player.vx * STEP;
  player.x = sweepX(state, player, player.vx * STEP);
  if (Math.abs(player.x - wanted) > EPS) player.vx = 0;
  const feetBefore = player.y + player.h;
  riseOrFall(state);
  player.runAnim += Math.abs(player.vx) * STEP;
  return feetBefore;
}

/** Back to the lantern or the start; every enemy is back as well, what was taken or broken stays so. */
function respawn(state: JumpRunState): void {
  const { player, enemies } = loadStage(state.level);
  state.player = {
    ...player,
    x: state.checkpointX ?? player.x,
    y: state.checkpointY ?? player.y,
    hurtTimer: HURT_TIME,
  };
  state.enemies = enemies;
  if (state.timeLeft <= 0) state.timeLeft = CLOCK_AFTER_TIME_OUT;
  state.cameraX = cameraOn(state.player.x, state.cols);
  state.stompCombo = 0;
  state.coyoteTimer = 0;
  state.jumpBufferTimer = 0;
}

/** Answers whether a life was lost. Forced damage, a fall or the clock, spares nobody. */
export function hurtPlayer(state: JumpRunState, forced = false): boolean {
  const { player } = state;
  if (!forced && (player.hurtTimer > 0 || player.invincibleTimer > 0)) return false;
  state.tookDamageInStage = true;
  state.events.push('hurt');
  if (!forced && player.isSuper) {
    player.isSuper = false;
    player.hurtTimer = HURT_TIME;
    fitPlayer(state, false);
    return false;
  }
  state.lives -= 1;
  if (state.lives > 0) {
    respawn(state);
  } else {
    state.phase = 'gameOver';
    state.events.push('gameOver');
  }
  return true;
}
