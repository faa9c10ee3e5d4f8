// Walkers, shell beetles and hovers: how they move, and what happens when the hero meets them.
import type { Difficulty } from '../../difficulty';
import { isSolid, overlaps, sweepX, sweepY, tileAt, touchesTile } from './collision';
import { countDown, hurtPlayer } from './player';
import { defeatEnemy, scoreStomp } from './scoring';
import { EPS, GRAVITY, type JumpRunEnemy, type JumpRunState, MAX_FALL, RUN_SETTINGS, STEP } from './state';

/**
 * How long a shell ignores the hero after a stomp or a kick. Without it the same contact would
 * kick the shell, or hurt the hero, in the very next step.
 */
const SHELL_GUARD = 0.16;
const STOMP_BOUNCE = 8.8;
/** How far below an enemy's top the feet may have been for a stomp. */
const STOMP_WINDOW = 0.16;

const isHazard = (tile: string) => tile === '~';
/**
 * A squashed enemy stays alive until its timer ends, so that it can be drawn flat, but it no
 * longer touches anything.
 */
const isFighting = (enemy: JumpRunEnemy) => enemy.alive && enemy.state !== 'squashed';

/**
 * The difficulty's factor applies to walking alone; a sliding shell is equally fast on each level.
 */
function speedOf(enemy: JumpRunEnemy, factor: number): number {
  if (enemy.state === 'shellSlide') return 10.5;
  if (enemy.state === 'shellIdle') return 0;
  return (enemy.kind === 'walker' ? 1.9 : 1.6) * factor;
}

function stepEnemy(state: JumpRunState, enemy: JumpRunEnemy, factor: number): void {
  enemy.removeTimer = countDown(enemy.removeTimer);
  if (enemy.state === 'squashed') {
    enemy.alive = enemy.removeTimer > 0;
    return;
  }
  enemy.anim += STEP;
  if (enemy.kind === 'hover') {
    enemy.y = enemy.baseY + 0.65 * Math.sin(3 * enemy.anim);
    return;
  }

  // A tiny sweep downwards tells whether the enemy stands on something, without moving it.
  const onGround = sweepY(state, enemy, 0.04, true).landed;
  const dx = speedOf(enemy, factor) * enemy.facing * STEP;
  const x = sweepX(state, enemy, dx);
  // Looks just past the leading edge and just below the feet, at the tile the enemy would step on
  // next.
  const probe = Math.floor(enemy.facing > 0 ? x + enemy.w + 0.04 : x - 0.04);
  const ahead = tileAt(state, probe, Math.floor(enemy.y + enemy.h + 0.06));
  // Only walking enemies turn at a ledge. A sliding shell runs over it and falls.
  const atLedge = enemy.state === 'walk' && onGround && !isSolid(ahead) && ahead !== '=';
  // A sweep that ends short of dx has met a wall or the stage's end. The enemy then spends this
  // step turning and doesn't move across.
  if (atLedge || Math.abs(x - enemy.x - dx) > EPS) enemy.facing = enemy.facing > 0 ? -1 : 1;
  else enemy.x = x;

  enemy.vy = Math.min(MAX_FALL, enemy.vy + GRAVITY);
  const { y, landed } = sweepY(state, enemy, enemy.vy * STEP, true);
  enemy.y = y;
  if (landed) enemy.vy = 0;
  if (enemy.y > state.rows + 1 || touchesTile(state, enemy, isHazard)) enemy.alive = false;
}

export function stepEnemies(state: JumpRunState, difficulty: Difficulty): void {
  const factor = RUN_SETTINGS[difficulty].enemySpeed;
  for (const enemy of state.enemies) if (enemy.alive) stepEnemy(state, enemy, factor);
  // Runs after all enemies have moved, so hits are judged on final positions and not on the order
  // of the list.
  for (const shell of state.enemies) {
    if (!shell.alive || shell.state !== 'shellSlide') continue;
    for (const other of state.enemies)
      if (other !== shell && isFighting(other) && overlaps(shell, other)) defeatEnemy(state, other);
  }
}

/** Answers whether the hero lost a life. */
export function touchEnemies(state: JumpRunState, feetBefore: number, falling: boolean): boolean {
  const { player } = state;
  // The cases go from strongest to weakest: the star beats everything, then a stomp, then a kick,
  // and what is left hurts. With an enemy's top at 10, feet that were at 10.1 still stomp, but at
  // 10.2 they don't.
  for (const enemy of state.enemies) {
    if (!isFighting(enemy) || !overlaps(player, enemy)) continue;
    if (player.invincibleTimer > 0) {
      defeatEnemy(state, enemy);
    } else if (falling && feetBefore <= enemy.y + STOMP_WINDOW) {
      // Sets the hero exactly on top, so the boxes no longer overlap. Clearing the coyote time as
      // well keeps the bounce from counting as just having left the ground.
      player.y = enemy.y - player.h;
      player.vy = -STOMP_BOUNCE;
      player.grounded = false;
      state.coyoteTimer = 0;
      if (enemy.kind === 'shell') {
        enemy.state = 'shellIdle';
        enemy.removeTimer = SHELL_GUARD;
        scoreStomp(state, enemy);
      } else {
        defeatEnemy(state, enemy);
      }
    } else if (enemy.state === 'shellIdle') {
      if (enemy.removeTimer > EPS) continue;
      // The shell flies away from the hero: a hero whose middle is left of the shell's, or level
      // with it, sends it right.
      enemy.facing = player.x + player.w / 2 <= enemy.x + enemy.w / 2 ? 1 : -1;
      enemy.state = 'shellSlide';
      enemy.removeTimer = SHELL_GUARD;
      state.events.push('shellKick');
    } else if (enemy.state !== 'shellSlide' || enemy.removeTimer <= EPS) {
      // Ends the loop at once, so one step can't hurt the hero twice.
      return hurtPlayer(state);
    }
  }
  return false;
}
