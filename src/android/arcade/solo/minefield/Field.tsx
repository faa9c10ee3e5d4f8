/*
 * Draws the minefield as rows of square tiles and reports touches by cell index. It keeps no game
 * state: `Field` cuts the flat cell list into rows and hands each `Tile` its own cell, and the
 * tile derives label, fill and mark from that. Both are memoized, so a move redraws just the tiles
 * whose props changed, as long as the caller passes the same handlers each time.
 */
import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { Lively, RED, useArcadeCopy, useMotion } from '../../ui';
import { Figure } from '../host';
import type { MineCell, MinefieldState } from './rules';

/**
 * How long a finger must rest on a tile before the touch counts as a long press.
 */
const FLAG_PRESS_MS = 260;
const HINTED = '#22A6B3';
/** By the number of mines around; seven has the look's own text colour. */
const NEAR_COLORS: Record<number, string | undefined> = {
  1: '#3B82F6',
  2: '#2F9E6B',
  3: RED,
  4: '#8A5CFF',
  5: '#E9730C',
  6: '#22A6B3',
  8: RED,
};

/**
 * In a dark look the colours alone hardly tell a closed tile from an open one. It has edges, for phones with Android 9 or
 * earlier draw no shadow inside of a view.
 */
const RAISED: ViewStyle = {
  borderTopWidth: 2,
  borderTopColor: 'rgba(255,255,255,0.16)',
  borderBottomWidth: 3,
  borderBottomColor: 'rgba(0,0,0,0.14)',
};

/**
 * Both handlers get the index into `cells`, counted from 0 by rows from the top.
 */
interface Touches {
  onPress(cell: number): void;
  onLongPress(cell: number): void;
}

export interface FieldProps extends Touches {
  game: MinefieldState;
  /** How wide and high each of its tiles is. */
  tile: number;
}

export const Field = memo(function Field({ game, tile, ...touches }: FieldProps) {
  // Row r holds the cells from r * cols up to (r + 1) * cols; with 8 columns, row 2 has 16 to 23.
  // Spreading a cell gives its tile plain values, so a rebuilt cell with equal contents does not
  // redraw it.
  const { cols, rows, cells } = game;
  return (
    <View style={styles.field}>
      {Array.from({ length: rows }, (_, row) => (
        <Box key={row} style={styles.row}>
          {cells.slice(row * cols, (row + 1) * cols).map((cell, column) => (
            <Tile
              key={column}
              {...cell}
              {...touches}
              index={row * cols + column}
              size={tile}
              hinted={game.hinted === row * cols + column}
              disabled={game.status !== 'playing'}
            />
          ))}
        </Box>
      ))}
    </View>
  );
});

interface TileProps extends MineCell, Touches {
  index: number;
  size: number;
  hinted: boolean;
  disabled: boolean;
}

const Tile = memo(function Tile(props: TileProps) {
  const { index, size, open, flag, mine, near, hinted, disabled, onPress, onLongPress } = props;
  const { token } = useZuiTheme();
  const { copy } = useArcadeCopy();
  const { pop } = useMotion();
  // Labels count from 1, unlike the index that goes to the handlers.
  const n = index + 1;

  const look = () => {
    const closed = token('border');
    // The order of these cases matters: a flag covers whatever is below it, so a flagged mine
    // still shows its flag after a loss.
    if (flag) {
      const mark = <Icon name="flag" size={0.45 * size} color={token('accent-ink')} />;
      return { label: copy('Flag {n}', 'علم {n}', { n }), fill: closed, mark };
    }
    // This comes before the look at `mine`, so that a closed mine has the same label and fill as
    // any other closed tile.
    if (!open) return { label: copy('Hidden {n}', 'مخفي {n}', { n }), fill: closed };
    if (mine) {
      const mark = <Icon name="skull" size={0.5 * size} color="#FFFFFF" />;
      return { label: copy('Mine', 'لغم'), fill: RED, mark };
    }
    // With no mine near this is `false`, and the tile stays blank though its label says 0.
    const mark = near > 0 && (
      <Figure size={0.5 * size} color={NEAR_COLORS[near] ?? token('fg')} value={near} />
    );
    return { label: `${near}`, fill: token('bg2'), mark };
  };
  const { label, fill, mark } = look();

  return (
    <Tap
      role="button"
      label={label}
      disabled={disabled}
      onPress={() => onPress(index)}
      onLongPress={() => onLongPress(index)}
      delayLongPress={FLAG_PRESS_MS}
      style={{ width: size, height: size }}
      pressedStyle={open ? undefined : styles.pressed}
    >
      <Box
        style={[
          styles.tile,
          { backgroundColor: fill, borderColor: token('border'), ...(!open && !hinted && RAISED) },
          hinted && styles.hinted,
        ]}
      >
        {mark && (
          <Lively entering={pop} style={styles.mark}>
            {mark}
          </Lively>
        )}
      </Box>
    </Tap>
  );
});

/**
 * A hinted tile goes without `RAISED`, whose borders for single sides would win over the `hinted`
 * border. The margin lies inside of the tile's size, so the touch areas meet without gaps.
 */
const styles = StyleSheet.create({
  field: { alignSelf: 'center' },
  row: { flexDirection: 'row' },
  tile: {
    flex: 1,
    margin: 1.5,
    borderRadius: 6,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  hinted: { borderWidth: 2.5, borderColor: HINTED },
  pressed: { opacity: 0.6 },
  // A flag may go while the finger is still on it, and a touch whose target is gone never ends.
  mark: { pointerEvents: 'none' },
});
