import type { ComponentType } from 'react';
import { lazyDoor } from '@/core/shell/lazyDoor';
import { Loading } from '@/design/controls/Loading';
import { UnknownGame } from '../../boards/Board';
import type { SoloGame } from '../../catalogue';
import type { SoloGameProps } from './game';

type Screen = ComponentType<SoloGameProps>;

/** A game is fetched when it is opened. */
export function lazyGame<Name extends string>(
  name: Name,
  load: () => Promise<Record<NoInfer<Name>, Screen>>,
) {
  return lazyDoor(load).piece(name, <Loading kind="grid" />) as Screen;
}

export const SOLO_SCREENS: Record<SoloGame, Screen> = {
  solitaire: lazyGame('Solitaire', () => import('../solitaire/Solitaire')),
  sudoku: lazyGame('SudokuGame', () => import('../sudoku/SudokuGame')),
  snake: lazyGame('SnakeGame', () => import('../snake/SnakeGame')),
  tetris: lazyGame('StackGame', () => import('../stackDrop/StackGame')),
  minesweeper: lazyGame('Minefield', () => import('../minefield/Minefield')),
  triple: lazyGame('TrioGame', () => import('../trioMatch/TrioGame')),
  loop: lazyGame('LoopGame', () => import('../loopSort/LoopGame')),

  game2048: UnknownGame,
  candy: UnknownGame,
  blockblast: UnknownGame,
  pacman: UnknownGame,
  flow: UnknownGame,
  jump_run: UnknownGame,
};

/** These are played by swipes or a pad, so their page does not scroll. */
export const STILL_GAMES: readonly SoloGame[] = [
  'snake',
  'tetris',
  'candy',
  'game2048',
  'pacman',
  'jump_run',
];
