/*
 * Draws a tile and turns touches on it into calls of a `TileHand`. `DraggableTile` stays in its
 * place and fades while it is carried, and `CarriedTile` shows a larger copy near the finger. The
 * two do not know each other: the owner of the hand passes the points on to the `Ghost`. Both draw
 * the same `TileFace`, whose measures follow from the width.
 */
import { memo, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { clearField } from '@/design/legible';
import type { Pair } from '@/design/sentence';
import { useZuiTheme } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { restyle } from '@/platform/views/restyle';
import { Draggable } from '../../kit/Draggable';
import { Figure } from '../../kit/Figure';
import { Lively, useArcadeCopy, useMotion } from '../../ui';
import type { TileRunTile } from '../sets';
import { TILE_SHAPE } from './world';

/**
 * Also the ground against which `TileFace` works out its accent colour, so the two have to change
 * together.
 */
const FACE = '#F7F4ED';
/**
 * Spoken in the label of a tile that is not a joker. The keys have to match those of `INKS`.
 */
const COLOR_NAMES: Record<string, Pair> = {
  crimson: ['crimson', 'أحمر'],
  blue: ['blue', 'أزرق'],
  gold: ['gold', 'ذهبي'],
  chalk: ['chalk', 'أسود'],
};
/** The crimson is dark: whoever does not see red could take it for the gold. */
const INKS: Record<string, string> = {
  crimson: '#B8141F',
  blue: '#1466DB',
  gold: '#D67805',
  chalk: '#17191F',
};

interface TileFaceProps {
  tile: TileRunTile;
  width: number;
  selected?: boolean;
}

/**
 * At width 40 the corners are 5.6, the dot is 4 and a figure is 24 high, or 20 with two digits.
 * The lower limits take over on small tiles: at width 20 the corners stay at 3.5 instead of 2.8.
 */
function TileFace({ tile, width, selected = false }: TileFaceProps) {
  const accent = clearField(FACE, useZuiTheme().token('accent'));
  // A colour without an entry takes the accent.
  const ink = INKS[tile.color] ?? accent;
  const borderRadius = Math.max(3.5, 0.14 * width);
  const twoDigits = tile.value >= 10;
  const dot = 0.1 * width;
  // A selected tile is raised by a transform, 8.8 points at width 40, which leaves the layout and
  // so its neighbours where they are.
  return (
    <View
      style={[
        styles.body,
        { width, height: TILE_SHAPE * width, borderRadius, paddingBottom: Math.max(1.6, 0.065 * width) },
        selected && { transform: [{ translateY: -0.22 * width }] },
      ]}
    >
      <View style={[styles.face, { borderRadius }, selected && { borderWidth: 2, borderColor: accent }]}>
        {tile.isJoker ? (
          <Icon name="happy" size={0.55 * width} color={ink} />
        ) : (
          <Figure
            value={tile.value}
            size={(twoDigits ? 0.5 : 0.6) * width}
            color={ink}
            style={twoDigits && styles.tight}
          />
        )}
        <View
          style={{
            width: dot,
            height: dot,
            borderRadius: dot,
            marginTop: 0.04 * width,
            backgroundColor: ink,
          }}
        />
      </View>
    </View>
  );
}

/** What a hand does with tiles, at points of the window. The functions never change. */
export interface TileHand {
  tap(tile: TileRunTile): void;
  /**
   * Comes again with each step of the drag, not just at its start.
   */
  carry(tile: TileRunTile, at: Point): void;
  /**
   * Comes after `letGo`, so it cannot count on anything that `letGo` clears.
   */
  drop(tile: TileRunTile, at: Point): void;
  /** Follows every carrying, however it ends. */
  letGo(): void;
}

interface DraggableTileProps extends TileFaceProps {
  enabled: boolean;
  hand: TileHand;
}

/**
 * `memo` compares the props one by one, so a tile is spared a drawing as long as `tile` and `hand`
 * remain the same objects. A `hand` made anew for each drawing would undo that, and would also run
 * the effect below in the middle of a drag.
 */
export const DraggableTile = memo(function DraggableTile({ enabled, hand, ...face }: DraggableTileProps) {
  const { tile, selected } = face;
  const [carried, setCarried] = useState(false);
  const { pop } = useMotion();
  const { copy, pick } = useArcadeCopy();

  // The turn can end under the finger, and take the tile away with it.
  useEffect(() => (carried ? hand.letGo : undefined), [carried, hand]);
  // A flick is over before React has drawn that it began.
  function letGo() {
    setCarried(false);
    // When the carrying had been drawn, the cleanup of the effect calls `hand.letGo` once more,
    // later than `hand.drop`. It must therefore bear being called twice.
    hand.letGo();
  }

  return (
    <Draggable
      label={tile.isJoker ? copy('Joker', 'جوكر') : `${pick(COLOR_NAMES[tile.color])} ${tile.value}`}
      testID={tile.id}
      state={{ selected }}
      disabled={!enabled}
      style={carried && styles.carried}
      onTap={() => hand.tap(tile)}
      onDrag={(at) => {
        // Repeated at each step, but setting the same value again changes nothing for React.
        setCarried(true);
        hand.carry(tile, at);
      }}
      onDrop={(at) => {
        letGo();
        hand.drop(tile, at);
      }}
      onCancel={letGo}
    >
      <Lively entering={pop}>
        <TileFace {...face} />
      </Lively>
    </Draggable>
  );
});

export interface Ghost {
  follow(tile: TileRunTile, at: Point): void;
  hide(): void;
}

/** The tile that follows the finger, above it so that it can be seen. React draws none of its steps. */
export function CarriedTile({ ref, width }: { ref: Ref<Ghost>; width: number }) {
  // The outer view stays mounted without a tile, so the first step of a drag already has something
  // to move.
  const view = useRef<View>(null);
  const [tile, setTile] = useState<TileRunTile | null>(null);
  const wide = 1.15 * width;
  // For width 40 the copy is 46 wide, and a finger at (200, 300) puts its corner at (177, 240).
  // The position goes straight to the view, while `setTile` matters when the tile changes. `hide`
  // leaves the old position behind, which does no harm because `follow` moves the view before it
  // asks for a tile.
  useImperativeHandle(ref, () => ({
    follow(carried, { x, y }) {
      const [left, top] = [x - wide / 2, y - 1.5 * width];
      restyle(view.current, { transform: `translate(${left.toFixed(1)}px, ${top.toFixed(1)}px)` });
      setTile(carried);
    },
    hide: () => setTile(null),
  }));
  return (
    <View ref={view} aria-hidden collapsable={false} style={styles.ghost}>
      {tile && (
        <View testID="carried" style={styles.lifted}>
          <TileFace tile={tile} width={wide} />
        </View>
      )}
    </View>
  );
}

/**
 * The face fills the body down to its bottom padding, where a strip of the darker body shows as
 * the tile's edge. The ghost takes no touches, so it cannot get between the finger and what lies
 * below.
 */
const styles = StyleSheet.create({
  body: { backgroundColor: '#A8A192' },
  face: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: FACE,
    borderWidth: 0.5,
    borderColor: 'rgba(0,0,0,0.22)',
  },
  tight: { letterSpacing: -0.7 },
  carried: { opacity: 0.3 },
  ghost: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  lifted: { borderRadius: 5, boxShadow: '0 6px 12px rgba(0,0,0,0.35)' },
});
