/*
 * Draws the two kinds of tile row on the board: a set on the table and the player's two-row rack.
 * Both keep no state of their own; they get the selection and the shared `hand` from above and
 * pass each tile on to `DraggableTile`. They also register their views under `set:` and `slot:`
 * names, which is how a drop later finds what lies under the finger.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useArcadeCopy } from '../../ui';
import type { TileRunSet } from '../rules';
import { type TileRunTile, validateTileSet } from '../sets';
import { type RackSlots, rackColumns } from './rackSlots';
import { DraggableTile, type TileHand } from './Tile';
import type { Register } from './useDropTargets';
import { RACK_GAP, TILE_SHAPE } from './world';

const JUST_PLAYED = '#CC8508';

interface RowProps {
  /** A tile's width. */
  width: number;
  selected: string[];
  /**
   * Governs the tiles and the add button in a set. In the rack it only colours the edge, as tiles
   * there can be dragged at any time.
   */
  enabled: boolean;
  hand: TileHand;
  /**
   * The names given to it must keep the form `set:<id>` or `slot:<number>`, because the drop
   * target is read back out of them.
   */
  register: Register;
}

interface SetRowProps extends RowProps {
  set: TileRunSet;
  /** The tiles of the sets that the last turn made or changed. */
  played: string[];
  addSelection(): void;
}

/** One set on the table. Its edge tells whether it is unfinished, or new. */
export function SetRow({ set, played, addSelection, selected, register, ...tiles }: SetRowProps) {
  const { copy } = useArcadeCopy();
  const { token, alpha } = useZuiTheme();
  // Serves two questions: whether the last turn touched this set, and whether a selected tile
  // already lies in it, in which case the add button is left out.
  const hasAnyOf = (ids: string[]) => set.tiles.some(({ id }) => ids.includes(id));
  // Being unfinished outranks being new. The transparent edge still takes up its width, so a set
  // does not change size when its state does.
  const edge = validateTileSet(set.tiles).valid
    ? { borderColor: hasAnyOf(played) ? JUST_PLAYED : 'transparent' }
    : { borderColor: token('accent'), borderStyle: 'dashed' as const, backgroundColor: alpha('accent', 0.4) };
  return (
    <View ref={register(`set:${set.id}`)} collapsable={false} testID="set" style={[styles.set, edge]}>
      {set.tiles.map((tile) => (
        <DraggableTile key={tile.id} tile={tile} selected={selected.includes(tile.id)} {...tiles} />
      ))}
      {tiles.enabled && selected.length > 0 && !hasAnyOf(selected) && (
        <Tap
          role="button"
          label={copy('Add to this set', 'أضف لهذي المجموعة')}
          onPress={addSelection}
          style={[styles.place, { height: TILE_SHAPE * tiles.width }]}
        >
          <Icon name="add" size={14} color="#FFFFFF" />
        </Tap>
      )}
    </View>
  );
}

interface RackProps extends RowProps {
  tiles: TileRunTile[];
  /**
   * A tile without a slot here is not drawn at all, so the slots have to cover all of `tiles`.
   */
  slots: RackSlots;
}

/** The player's tiles, which can be rearranged at any time. Its edge lights up when they can be played. */
export function Rack({ tiles, slots, width, selected, enabled, hand, register }: RackProps) {
  const { token } = useZuiTheme();
  const slot = { width: width + RACK_GAP, height: TILE_SHAPE * width + RACK_GAP };
  // At least 13 columns, and more once a tile stands further out: slot 27 needs floor(27 / 2) + 1
  // = 14.
  const columns = Array.from({ length: rackColumns(slots) }, (_, column) => column);
  return (
    <View testID="rack" style={[styles.rack, { borderColor: token(enabled ? 'accent-ink' : 'border') }]}>
      {[0, 1].map((row) => (
        <View key={row} style={styles.ledge}>
          {columns.map((column) => {
            // Must match the numbering in the rack's slots: column 3 is slot 6 in the upper row
            // and 7 in the lower. An empty slot still gets a registered view, so a tile can be
            // dropped on it.
            const number = 2 * column + row;
            const tile = tiles.find(({ id }) => id === slots[number]);
            return (
              <View
                key={number}
                ref={register(`slot:${number}`)}
                collapsable={false}
                style={[styles.slot, slot]}
              >
                {tile && (
                  <DraggableTile
                    key={tile.id}
                    enabled
                    tile={tile}
                    width={width}
                    selected={selected.includes(tile.id)}
                    hand={hand}
                  />
                )}
              </View>
            );
          })}
        </View>
      ))}
    </View>
  );
}

/**
 * The spacing in `set` goes with `setWidth`, which reserves 18 beyond the tiles and their gaps
 * where padding and border use about 4. The 14 left over and the gap of at least 14 between sets
 * make room for the add button's 22.
 */
const styles = StyleSheet.create({
  set: {
    flexDirection: 'row',
    gap: 2,
    paddingHorizontal: 2,
    paddingVertical: 3,
    borderRadius: 7,
    borderWidth: 1,
  },
  // Narrower than a tile: it has only the gap between two sets to stand in.
  place: {
    width: 22,
    borderRadius: 4,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: 'rgba(255,255,255,0.7)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  rack: { alignItems: 'center', paddingTop: 4, borderTopWidth: 2 },
  // More tiles than fit at their smallest go on in a further line.
  ledge: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    maxWidth: '100%',
    paddingHorizontal: 4,
    borderBottomWidth: 4,
    borderColor: '#A9784A',
    borderTopLeftRadius: 4,
    borderTopRightRadius: 4,
    backgroundColor: 'rgba(169,120,74,0.22)',
  },
  slot: { alignItems: 'center', justifyContent: 'flex-end' },
});
