/*
 * Maps each solo game to the component that plays it, loaded through a dynamic import. The host
 * looks the screen up by the game's id and hands it `SoloGameProps`; until the module is there, a
 * loading grid stands in its place.
 */
import type { ComponentType } from 'react';
import { lazyPart } from '@/core/shell/lazyPart';
import { Loading } from '@/design/controls/Loading';
import { SOLO_GAMES } from '../../catalogue';
import { SOLO_FACTS, type SoloGame } from '../../soloGames';
import type { SoloGameProps } from './game';

type Screen = ComponentType<SoloGameProps>;

/** A game is fetched when it is opened. */
function lazyGame<Name extends string>(name: Name, load: () => Promise<Record<NoInfer<Name>, Screen>>) {
  // `name` is the export to take from the module. `NoInfer` ties the module's type to that name,
  // so a misspelt one fails the type check instead of failing when the game is opened.
  return lazyPart(load, name, <Loading kind="grid" />) as Screen;
}

/** Each game's id, by which servers and stored records know it, beside its folder, which is named as players know it. */
export const SOLO_SCREENS: Record<SoloGame, Screen> = {
  solitaire: lazyGame('Solitaire', () => import('../solitaire/Solitaire')),
  sudoku: lazyGame('SudokuGame', () => import('../sudoku/SudokuGame')),
  game2048: lazyGame('Game2048', () => import('../game2048/Game2048')),
  snake: lazyGame('SnakeGame', () => import('../snake/SnakeGame')),
  tetris: lazyGame('StackGame', () => import('../stackDrop/StackGame')),
  minesweeper: lazyGame('Minefield', () => import('../minefield/Minefield')),
  candy: lazyGame('GemGame', () => import('../gemPop/GemGame')),
  blockblast: lazyGame('BlockGame', () => import('../gridFit/BlockGame')),
  pacman: lazyGame('ChompGame', () => import('../dotChomp/ChompGame')),
  triple: lazyGame('TrioGame', () => import('../trioMatch/TrioGame')),
  loop: lazyGame('LoopGame', () => import('../loopSort/LoopGame')),
  flow: lazyGame('FlowGame', () => import('../pixelFlow/FlowGame')),
  jump_run: lazyGame('JumpRunGame', () => import('../zembRun/JumpRunGame')),
};

/**
 * The host holds the page still for these, provided that the board also fits.
 */
export const STILL_GAMES = SOLO_GAMES.filter((game) => SOLO_FACTS[game].still);
