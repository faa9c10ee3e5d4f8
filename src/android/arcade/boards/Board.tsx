import type { ComponentType, ReactNode } from 'react';
import { View } from 'react-native';
import { lazyDoor } from '@/core/shell/lazyDoor';
import { Loading } from '@/design/controls/Loading';
import { type ArcadeGame, isArcadeGame, isDuel } from '../catalogue';
import type { BoardProps, FullScreenBoardProps } from '../table/room';
import { Caption, Card, useArcadeCopy } from '../ui';

/**
 * A board is fetched when its game is first played. It takes the props with its own game's view as their state,
 * which only the room's `game` vouches for.
 */
function lazyBoard<Name extends string, Props = BoardProps>(
  name: Name,
  load: () => Promise<Record<NoInfer<Name>, (props: never) => ReactNode>>,
) {
  return lazyDoor(load).piece(name, <Loading kind="blank" />) as ComponentType<Props>;
}

const GridBoard = lazyBoard('GridBoard', () => import('./GridBoard'));
const ChessBoard = lazyBoard('ChessBoard', () => import('../duels/board/ChessBoard'));

const BOARDS: Record<ArcadeGame, ComponentType<BoardProps>> = {
  baloot: lazyBoard('BalootBoard', () => import('../baloot/board/BalootBoard')),
  whist: lazyBoard('WhistBoard', () => import('../whist/board/WhistBoard')),
  connect_four: GridBoard,
  ludo: lazyBoard('LudoBoard', () => import('../ludo/board/LudoBoard')),
  zemb_one: lazyBoard('ZembOneBoard', () => import('../zembOne/board/ZembOneBoard')),
  dominoes: lazyBoard('DominoesBoard', () => import('../dominoes/board/DominoesBoard')),
  tictactoe: GridBoard,
  chess: ChessBoard,
  wizards_chess: ChessBoard,
  dots: lazyBoard('DotsBoard', () => import('../duels/board/DotsBoard')),
  tile_run: lazyBoard('TileRunScores', () => import('./TileRunScores')),
  mafia: lazyBoard('MafiaBoard', () => import('../social/board/MafiaBoard')),
  watertower: lazyBoard('TowerBoard', () => import('../social/board/TowerBoard')),
};

/** A running match of Tile Run, which takes the whole screen. */
export const TileRunBoard = lazyBoard<'TileRunBoard', FullScreenBoardProps>(
  'TileRunBoard',
  () => import('../tileRun/board/TileRunBoard'),
);

export function UnknownGame() {
  const { copy } = useArcadeCopy();
  return (
    <Card>
      <Caption text={copy("This game isn't on Android yet.", 'هذي اللعبة لسا ما وصلت الأندرويد.')} />
    </Card>
  );
}

/** The board of the room's game. */
export function Board(props: BoardProps) {
  const { game } = props.table;
  const GameBoard = isArcadeGame(game) ? BOARDS[game] : UnknownGame;
  const board = <GameBoard {...props} />;
  if (!isDuel(game) && game !== 'dots') return board;
  return <View style={{ width: props.width, alignSelf: 'center' }}>{board}</View>;
}
