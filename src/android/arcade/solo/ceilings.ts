// How much a solo game can bring at most. No honest result is higher, so the server takes none that is.
import { clamp } from '@/core/clamp';
import type { SoloGame } from '../catalogue';
import type { Difficulty } from '../difficulty';
import { MAZES } from './dotChomp/mazes';
import { MINE_LEVELS, MOST_ROWS } from './minefield/rules';
import { SUDOKU_SCORING } from './sudoku/rules';

type Ceiling = (seconds: number, difficulty: Difficulty) => number;

/** Two tiles of 65,536 and all below them, each built from fours. */
const FULL_2048 = 3_932_156;

/** The quickest maze: every dot, every ghost at every pellet, both fruits, and the way past all dots at full speed. */
const MAZE_POINTS_A_SECOND = Math.max(
  ...MAZES.map((maze) => {
    const tiles = [...maze.join('')];
    const [dots, pellets] = ['.', 'o'].map((mark) => tiles.filter((tile) => tile === mark).length);
    return (10 * dots + (50 + 3000) * pellets + 2 * 1000 + 250) / ((dots + pellets) / 9.4);
  }),
);

/**
 * Where the rules give no more points after some time, it is their highest score. Elsewhere it is what faster hands
 * than anybody's reach without a mistake; where levels raise the points, it grows with the square of the time.
 */
const CEILINGS: Record<SoloGame, Ceiling> = {
  // All cards home, turned and quick.
  solitaire: () => 52 * 15 + 21 * 5 + 24 * 10 + 500 + 400 + 300,
  // Every digit in a long streak and every unit.
  sudoku: (_, difficulty) => {
    const { mult, speed, clean } = SUDOKU_SCORING[difficulty];
    return 81 * (40 * mult + 120) + 27 * 150 + speed + clean;
  },
  minesweeper: (_, difficulty) => {
    const { columns, points, bonus, par, rate } = MINE_LEVELS[difficulty];
    return columns * MOST_ROWS * points + bonus + par * rate;
  },
  // A tile was worth its value at each merge on its way.
  game2048: (s) => {
    const sum = 4 * (3 + 20 * s);
    return Math.min(FULL_2048, sum * Math.log2(sum));
  },
  snake: (s) => 60 + 20 * s + s ** 2 / 20,
  tetris: (s) => 3000 + 500 * s + 20 * s ** 2,
  candy: (s) => 10_000 + 1500 * s,
  blockblast: (s) => 3000 + 200 * s + 5 * s ** 2,
  pacman: (s) => 16_000 + MAZE_POINTS_A_SECOND * s,
  // Each three of a quick run is worth more than the one before, however long the run.
  triple: (s) => 5000 + 800 * s + 25.5 * s ** 2,
  loop: (s) => 20_000 + 5000 * s + 15 * s ** 2,
  flow: (s) => 8000 + 1100 * s + 13 * s ** 2,
  // Nothing pays more than an enemy at every bounce.
  jump_run: (s) => 60_000 + 1700 * s,
};

/**
 * In seconds. For some minutes fingers drum far quicker than anybody plays for long, and some games are won so. Nobody
 * keeps the pace of ten minutes for more than an hour, however long a game stays open.
 */
const [SHORTEST_COUNTED, LONGEST_COUNTED] = [600, 3600];

export const highestScore = (game: SoloGame, difficulty: Difficulty, seconds: number): number =>
  CEILINGS[game](clamp(seconds, SHORTEST_COUNTED, LONGEST_COUNTED), difficulty);
