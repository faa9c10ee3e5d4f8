// What a run of the platformer consists of, and how a stage is set up. Positions and sizes are in tiles with
// y downwards, a box's x and y are its top left corner; speeds are per second, timers in seconds.
import type { Difficulty } from '../../difficulty';
import { getJumpRunStage, type JumpRunStage } from './stages';

export type JumpRunPhase = 'playing' | 'paused' | 'stageClear' | 'victory' | 'gameOver';

export type JumpRunEvent =
  | 'jump'
  | 'skid'
  | 'spring'
  | 'blockBump'
  | 'brickBreak'
  | 'coin'
  | 'extraLife'
  | 'stomp'
  | 'shellKick'
  | 'powerUp'
  | 'hurt'
  | 'gameOver'
  | 'checkpoint'
  | 'stageClear'
  | 'victory';

/** The buttons held at the moment of a tick. */
export interface JumpRunInput {
  left: boolean;
  right: boolean;
  down: boolean;
  jumpHeld: boolean;
  runHeld: boolean;
}

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface JumpRunPlayer extends Box {
  vx: number;
  vy: number;
  facing: 1 | -1;
  grounded: boolean;
  skidding: boolean;
  isSuper: boolean;
  /** Star time left. */
  invincibleTimer: number;
  /** Immunity left after damage. */
  hurtTimer: number;
  /** Tiles run so far: drives the animation. */
  runAnim: number;
}

export interface JumpRunEnemy extends Box {
  id: number;
  kind: 'walker' | 'shell' | 'hover';
  state: 'walk' | 'shellIdle' | 'shellSlide' | 'squashed';
  vy: number;
  facing: 1 | -1;
  /** The centre of a hover's bob. */
  baseY: number;
  anim: number;
  /** Until a squashed enemy disappears; for a shell the time in which it neither hurts nor can be kicked. */
  removeTimer: number;
  alive: boolean;
}

/** x and y are the centre. */
export interface JumpRunCoin {
  id: number;
  x: number;
  y: number;
  collected: boolean;
}

export interface JumpRunItem {
  id: number;
  kind: 'super' | 'star';
  x: number;
  y: number;
  vx: number;
  vy: number;
  collected: boolean;
}

export interface JumpRunPlatform {
  id: number;
  x: number;
  /** The top surface. */
  y: number;
  w: number;
  axis: 'h' | 'v';
  originX: number;
  originY: number;
  span: number;
  phase: number;
  vx: number;
  vy: number;
}

export interface JumpRunBump {
  col: number;
  row: number;
  timer: number;
}

export interface JumpRunParticle {
  x: number;
  y: number;
  vx: number;
  vy: number;
  life: number;
  maxLife: number;
  kind: 'coin' | 'spark' | 'brick' | 'dust' | 'star';
}

export interface JumpRunPopup {
  x: number;
  y: number;
  text: string;
  life: number;
  maxLife: number;
}

export interface JumpRunState extends Omit<JumpRunStage, 'rowsData'> {
  /** One character per cell, row by row; shared between states until a cell changes. */
  tiles: readonly string[];
  phase: JumpRunPhase;
  score: number;
  coins: number;
  lives: number;
  timeLeft: number;
  /** The left edge of the view. */
  cameraX: number;
  /** Enemies scored since the player last landed. */
  stompCombo: number;
  tookDamageInStage: boolean;
  checkpointLit: boolean;
  checkpointX: number | null;
  checkpointY: number | null;
  flagCol: number;
  flagTopRow: number;
  /** The height at which the pole was grabbed. */
  flagGrabY: number | null;
  lastStageStars: number;
  player: JumpRunPlayer;
  enemies: JumpRunEnemy[];
  worldCoins: JumpRunCoin[];
  items: JumpRunItem[];
  platforms: JumpRunPlatform[];
  bumps: JumpRunBump[];
  particles: JumpRunParticle[];
  popups: JumpRunPopup[];
  /** What happened in the call that made this state, in order. */
  events: JumpRunEvent[];
  /** Time left in which a jump is still allowed after leaving the ground. */
  coyoteTimer: number;
  /** Time left in which a pressed jump still waits to happen. */
  jumpBufferTimer: number;
  prevJumpHeld: boolean;
  /** Wall time not yet stepped. */
  accumulator: number;
  nextEntityId: number;
}

export const STEP = 1 / 60;
/** Boxes that touch by less than this do not touch. */
export const EPS = 0.000001;
export const GRAVITY = 0.5;
export const MAX_FALL = 18;
export const SMALL_HEIGHT = 0.8;
export const SUPER_HEIGHT = 1.35;

export const RUN_SETTINGS: Record<Difficulty, { lives: number; clock: number; enemySpeed: number }> = {
  easy: { lives: 5, clock: 300, enemySpeed: 0.82 },
  normal: { lives: 3, clock: 240, enemySpeed: 1 },
  hard: { lives: 2, clock: 180, enemySpeed: 1.18 },
};

const ENEMY_KINDS: Record<string, JumpRunEnemy['kind']> = { w: 'walker', s: 'shell', f: 'hover' };

/** A small player with the feet on the floor of a cell. */
export const playerAt = (col: number, row: number): JumpRunPlayer => ({
  x: col + 0.14,
  y: row + 0.2,
  vx: 0,
  vy: 0,
  w: 0.72,
  h: SMALL_HEIGHT,
  facing: 1,
  grounded: false,
  skidding: false,
  isSuper: false,
  invincibleTimer: 0,
  hurtTimer: 0,
  runAnim: 0,
});

function enemyAt(id: number, kind: JumpRunEnemy['kind'], col: number, row: number): JumpRunEnemy {
  const h = kind === 'shell' ? 0.8 : 0.72;
  const y = row + 1 - h;
  return {
    id,
    kind,
    state: 'walk',
    x: col + 0.1,
    y,
    vy: 0,
    w: 0.8,
    h,
    facing: -1,
    baseY: y,
    anim: 0,
    removeTimer: 0,
    alive: true,
  };
}

const platformAt = (id: number, axis: 'h' | 'v', col: number, row: number): JumpRunPlatform => ({
  id,
  x: col,
  y: row,
  w: 3,
  axis,
  originX: col,
  originY: row,
  span: axis === 'h' ? 2 : 1.5,
  phase: 0,
  vx: 0,
  vy: 0,
});

/** The map of a stage with everything that moves taken out of it. */
export function loadStage(level: number) {
  const { rowsData, ...stage } = getJumpRunStage(level);
  const tiles: string[] = [];
  const enemies: JumpRunEnemy[] = [];
  const worldCoins: JumpRunCoin[] = [];
  const platforms: JumpRunPlatform[] = [];
  let player = playerAt(0, 0);
  let flag = { col: 0, row: 0 };
  let id = 1;
  rowsData.forEach((line, row) => {
    for (let col = 0; col < line.length; col += 1) {
      const tile = line[col];
      if (tile === '@') player = playerAt(col, row);
      else if (tile === 'C') worldCoins.push({ id: id++, x: col + 0.5, y: row + 0.5, collected: false });
      else if (tile in ENEMY_KINDS) enemies.push(enemyAt(id++, ENEMY_KINDS[tile], col, row));
      else if (tile === 'H' || tile === 'V')
        platforms.push(platformAt(id++, tile === 'H' ? 'h' : 'v', col, row));
      else if (tile === 'F') flag = { col, row };
      tiles.push('@CKwsfHV'.includes(tile) ? '.' : tile);
    }
  });
  return {
    ...stage,
    tiles,
    enemies,
    worldCoins,
    platforms,
    player,
    flagCol: flag.col,
    flagTopRow: flag.row,
    nextEntityId: id,
  };
}

/** A fresh run that begins at the given stage. */
export function startJumpRun(difficulty: Difficulty, level = 1): JumpRunState {
  const { lives, clock } = RUN_SETTINGS[difficulty];
  return {
    ...loadStage(level),
    phase: 'playing',
    score: 0,
    coins: 0,
    lives,
    timeLeft: clock,
    cameraX: 0,
    stompCombo: 0,
    tookDamageInStage: false,
    checkpointLit: false,
    checkpointX: null,
    checkpointY: null,
    flagGrabY: null,
    lastStageStars: 0,
    items: [],
    bumps: [],
    particles: [],
    popups: [],
    events: [],
    coyoteTimer: 0,
    jumpBufferTimer: 0,
    prevJumpHeld: false,
    accumulator: 0,
  };
}
