import type { ComponentType, ReactNode } from 'react';
import { View } from 'react-native';
import { lazyPart } from '@/core/shell/lazyPart';
import { ScreenMissing } from '@/core/shell/ScreenFailure';
import { Loading } from '@/design/controls/Loading';
import { type ArcadeGame, isArcadeGame } from '../catalogue';
import type { BoardProps, FullScreenBoardProps } from '../table/room';
import { Caption, Card, useArcadeCopy } from '../ui';

/**
 * A board is fetched when its game is first played. It takes the props with its own game's view as their state,
 * which only the room's `game` vouches for.
 */
function lazyBoard<Name extends string, Props = BoardProps>(
  name: Name,
  load: () => Promise<Record<NoInfer<Name>, (props: never) => ReactNode>>,
  Missing?: typeof ScreenMissing,
) {
  return lazyPart(load, name, <Loading kind="blank" />, Missing) as ComponentType<Props>;
}

/** For a square board, which is as wide as its column. */
const boxed = (SquareBoard: ComponentType<BoardProps>) => (props: BoardProps) => (
  <View style={{ width: props.width, alignSelf: 'center' }}>
    <SquareBoard {...props} />
  </View>
);

const GridBoard = boxed(lazyBoard('GridBoard', () => import('./GridBoard')));
const ChessBoard = boxed(lazyBoard('ChessBoard', () => import('../duels/board/ChessBoard')));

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
  dots: boxed(lazyBoard('DotsBoard', () => import('../duels/board/DotsBoard'))),
  tile_run: lazyBoard('TileRunScores', () => import('./TileRunScores')),
  mafia: lazyBoard('MafiaBoard', () => import('../social/board/MafiaBoard')),
  watertower: lazyBoard('TowerBoard', () => import('../social/board/TowerBoard')),
};

/** These take the whole screen while a match runs. */
export const FULL_SCREEN_BOARDS: Partial<Record<string, ComponentType<FullScreenBoardProps>>> = {
  tile_run: lazyBoard('TileRunBoard', () => import('../tileRun/board/TileRunBoard'), ScreenMissing),
};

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
  return <GameBoard {...props} />;
}
