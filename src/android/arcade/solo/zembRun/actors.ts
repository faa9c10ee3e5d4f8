// Everything that moves: platforms, coins, power-ups, enemies, the hero and the little effects.
import { type JumpRunSkin, prismatic, type WorldColors } from './palette';
import { drawText, textWidth } from './pixelFont';
import { BLACK, type Sink, WHITE } from './sink';
import {
  beetleSprite,
  CROWN_ITEM,
  drawSprite,
  type HeroPose,
  heroSprite,
  hoverSprite,
  STAR_ITEM,
  shellSprite,
  walkerSprite,
  walkerSquashedSprite,
} from './sprites';
import { TILE_PX, VIEW_COLS } from './stages';
import type { JumpRunEnemy, JumpRunParticle, JumpRunPlatform, JumpRunPlayer, JumpRunState } from './state';

/**
 * The frames of a turning coin: full face, half turned, edge on, half turned again. Both this list
 * and RUN_CYCLE are indexed modulo 4, so their lengths must stay four.
 */
const COIN_WIDTHS = [8, 5, 2, 5];
const RUN_CYCLE = ['run1', 'run2', 'run3', 'run2'] as const;

const px = (tiles: number) => TILE_PX * tiles;
/**
 * The share of life left, used as opacity: 0.3 of 0.6 gives 0.5. The clamp keeps the result
 * between 0 and 1 when life has run below zero.
 */
const remaining = ({ life, maxLife }: { life: number; maxLife: number }) =>
  Math.min(1, Math.max(0, life / maxLife));

/**
 * A body ten high plus one row above and one below. At width 8 those rows are 6 wide, which rounds
 * the corners. At width 2 they keep the full width, since an inset would leave nothing.
 */
export function coin(sink: Sink, centreX: number, centreY: number, width: number): void {
  const left = centreX - width / 2;
  const inset = width > 3 ? 1 : 0;
  const rim = Math.max(1, width - 2 * inset);
  sink(left, centreY - 5, width, 10, 0xffd23c);
  sink(left + inset, centreY - 6, rim, 1, 0xffd23c);
  sink(left + inset, centreY + 5, rim, 1, 0xc88a10);
  if (width >= 5) sink(centreX - 1, centreY - 3, 2, 6, 0xfff1a0);
}

/**
 * The grooves stop short of the right end: a platform 48 pixels wide has them at 4, 10 and so on
 * up to 40.
 */
function platform(sink: Sink, { x, y, w }: JumpRunPlatform, { pillarLight, pillarDark }: WorldColors) {
  const left = Math.round(px(x));
  const top = Math.round(px(y));
  const width = px(w);
  sink(left, top, width, 4, pillarLight);
  sink(left, top + 4, width, 3, pillarDark);
  for (let i = 4; i < width - 2; i += 6) sink(left + i, top + 1, 1, 2, pillarDark);
}

/**
 * The kinds are sorted out first, so what reaches the last three lines is a shell beetle. Walking
 * frames follow the enemy's own clock, whereas sliding shells flicker together on the shared time.
 */
function enemySprite({ kind, state, anim }: JumpRunEnemy, skin: JumpRunSkin, time: number) {
  const frame = Math.floor(anim * 6) % 2;
  if (kind === 'hover') return hoverSprite(Math.floor(anim * 10) % 2);
  if (kind === 'walker') return state === 'squashed' ? walkerSquashedSprite(skin) : walkerSprite(frame, skin);
  if (state === 'shellIdle') return shellSprite(false, skin);
  if (state === 'shellSlide') return shellSprite(Math.floor(time * 16) % 2 === 0, skin);
  return beetleSprite(frame, skin);
}

/**
 * The order matters: a hero in the air shows the jump even while skidding, and speeds up to 0.4
 * count as standing.
 */
function poseOf({ grounded, skidding, vx, runAnim }: JumpRunPlayer): HeroPose {
  if (!grounded) return 'jump';
  if (skidding) return 'skid';
  return Math.abs(vx) > 0.4 ? RUN_CYCLE[Math.floor(runAnim * 8) % 4] : 'stand';
}

function hero(sink: Sink, { player, phase, rows }: JumpRunState, skin: JumpRunSkin, time: number) {
  // Hides the hero in every other sixteenth of a second, which makes a hurt hero blink.
  if (player.hurtTimer > 0 && Math.floor(time * 16) % 2 === 0) return;
  if (phase === 'gameOver' && player.y > rows + 1) return;
  // The two recoloured pixel kinds are set 2 apart in the colour cycle, so they differ from each
  // other. The rest keep their own colour.
  const starColors = (pixel: string, color: number) => {
    if (pixel === 'w') return prismatic(time * 12);
    return pixel === 'W' ? prismatic(time * 12 + 2) : color;
  };
  // The position handed over is the middle of the bottom edge, so sprites of different heights
  // stand on the same ground. Being hurt takes precedence over the star colours.
  drawSprite(
    sink,
    heroSprite(poseOf(player), player.isSuper, skin),
    px(player.x + player.w / 2),
    px(player.y + player.h),
    player.facing < 0,
    player.invincibleTimer > 0 && player.hurtTimer <= 0 ? starColors : undefined,
  );
}

function particle(sink: Sink, spark: JumpRunParticle, time: number) {
  const x = Math.round(px(spark.x));
  const y = Math.round(px(spark.y));
  const alpha = remaining(spark);
  if (spark.kind === 'brick') sink(x, y, 3, 3, 0xc0501c, alpha);
  else if (spark.kind === 'coin') sink(x, y, 2, 2, 0xffd23c, alpha);
  else if (spark.kind === 'dust') sink(x, y, 2, 2, WHITE, 0.7 * alpha);
  else if (spark.kind === 'spark') sink(x, y, 1, 1, 0xfff1a0, alpha);
  else sink(x, y, 2, 2, prismatic(time * 10 + 3 * spark.x), alpha);
}

/** The sink counts from the left end of the stage. */
export function actors(
  sink: Sink,
  state: JumpRunState,
  colors: WorldColors,
  skin: JumpRunSkin,
  time: number,
): void {
  // Measured in tiles, like the positions it is compared with. The margin of two tiles keeps
  // figures from popping in at the edges.
  const { cameraX } = state;
  // A figure costs dozens of rectangles, and most of a stage's enemies are far away.
  const isNear = ({ x }: { x: number }) => x > cameraX - 2 && x < cameraX + VIEW_COLS + 2;
  // Later drawings cover earlier ones, so the hero passes in front of enemies, and effects and
  // popups lie on top of everything else.
  for (const each of state.platforms) platform(sink, each, colors);
  const spin = Math.floor(time * 8);
  // Adding the id puts neighbouring coins out of step. With a spin of 5, coin 2 takes frame 3 and
  // is 5 wide.
  for (const each of state.worldCoins)
    if (!each.collected && isNear(each))
      coin(sink, px(each.x), px(each.y), COIN_WIDTHS[(spin + each.id) % 4]);
  for (const { kind, x, y, collected } of state.items) {
    if (collected) continue;
    const starColors = (pixel: string, color: number) => (pixel === 'k' ? color : prismatic(time * 3));
    if (kind === 'super') drawSprite(sink, CROWN_ITEM, px(x + 0.34), px(y + 0.68));
    else drawSprite(sink, STAR_ITEM, px(x + 0.34), px(y + 0.68), false, starColors);
  }
  for (const enemy of state.enemies) {
    if (!enemy.alive || !isNear(enemy)) continue;
    // A shell is drawn the same way round whichever way it faces.
    const inShell = enemy.state === 'shellIdle' || enemy.state === 'shellSlide';
    drawSprite(
      sink,
      enemySprite(enemy, skin, time),
      px(enemy.x + enemy.w / 2),
      px(enemy.y + enemy.h),
      enemy.facing < 0 && !inShell,
    );
  }
  hero(sink, state, skin, time);
  for (const spark of state.particles) particle(sink, spark, time);
  for (const popup of state.popups) {
    const alpha = remaining(popup);
    const x = Math.round(px(popup.x) - textWidth(popup.text) / 2);
    const y = Math.round(px(popup.y));
    // The shadow goes first, one pixel right and down, so the white text stays readable on a
    // bright sky.
    drawText(sink, popup.text, x + 1, y + 1, BLACK, 0.6 * alpha);
    drawText(sink, popup.text, x, y, WHITE, alpha);
  }
}
