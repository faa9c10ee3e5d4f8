// Points, coins and the little effects that show them.
import { type JumpRunEnemy, type JumpRunParticle, type JumpRunState, STEP } from './state';

/**
 * Indexed by the combo before it is raised: 200 for the first enemy, 1000 for the fourth and each
 * one after it.
 */
const STOMP_POINTS = [200, 400, 800, 1000];
const COINS_PER_LIFE = 50;

export function award(state: JumpRunState, points: number, x: number, y: number): void {
  state.score += points;
  state.popups.push({ x, y, text: `+${points}`, life: 0.65, maxLife: 0.65 });
}

export function burst(
  state: JumpRunState,
  kind: JumpRunParticle['kind'],
  x: number,
  y: number,
  n: number,
): void {
  // Spreads the pieces evenly about the middle: n = 3 gives sideways speeds of -2, 0 and 2, upward
  // speeds of 3, 4 and 5, and lives of 0.35, 0.39 and 0.43 s. A single piece goes straight up.
  for (let i = 0; i < n; i += 1) {
    const life = 0.35 + 0.04 * i;
    state.particles.push({ x, y, vx: (i - (n - 1) / 2) * 2, vy: -3 - (i % 3), life, maxLife: life, kind });
  }
}

export function collectCoin(state: JumpRunState, x: number, y: number): void {
  state.coins += 1;
  award(state, 100, x, y);
  burst(state, 'coin', x, y, 1);
  state.events.push('coin');
  // Coins rise by one per call, so no multiple of 50 is jumped over. Adding several at once would
  // break that.
  if (state.coins % COINS_PER_LIFE === 0) {
    state.lives += 1;
    state.events.push('extraLife');
  }
}

/** Enemies scored one after the other without landing pay more and more. */
export function scoreStomp(state: JumpRunState, enemy: JumpRunEnemy): void {
  const points = STOMP_POINTS[Math.min(state.stompCombo, STOMP_POINTS.length - 1)];
  const x = enemy.x + enemy.w / 2;
  state.stompCombo += 1;
  award(state, points, x, enemy.y);
  burst(state, 'spark', x, enemy.y, 3);
  state.events.push('stomp');
}

export function defeatEnemy(state: JumpRunState, enemy: JumpRunEnemy): void {
  // bumpBlock skips this state, so an enemy waiting to disappear is not scored twice.
  enemy.state = 'squashed';
  enemy.removeTimer = 0.25;
  enemy.vy = 0;
  scoreStomp(state, enemy);
}

export function stepEffects(state: JumpRunState): void {
  for (const bump of state.bumps) bump.timer -= STEP;
  for (const popup of state.popups) {
    popup.life -= STEP;
    popup.y -= STEP;
  }
  for (const particle of state.particles) {
    particle.life -= STEP;
    particle.x += particle.vx * STEP;
    particle.y += particle.vy * STEP;
    // Added per tick, not per second: a piece that starts at -3 turns to falling after 15 ticks.
    particle.vy += 0.2;
  }
  state.bumps = state.bumps.filter(({ timer }) => timer > 0);
  state.popups = state.popups.filter(({ life }) => life > 0);
  state.particles = state.particles.filter(({ life }) => life > 0);
}
