import { type ReactNode, useCallback, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { List, type ListProps } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { TextScaleLimit } from '@/design/TextScaleLimit';

const COLUMNS = 3;
const GAP = 12;
/** A tile needs this much width for text of scale 1; of larger text it would show hardly a word. */
const WIDTH_PER_TEXT_SCALE = 90;

export const tileSize = (width: number, side: number) => (width - 2 * side - (COLUMNS - 1) * GAP) / COLUMNS;

interface Row<Item> {
  key: string;
  tiles: Item[];
}

export interface PosterGridProps<Item>
  extends Pick<ListProps<Item>, 'items' | 'keyOf' | 'header' | 'footer' | 'empty' | 'refreshControl'> {
  size: number;
  /** The room at each side. */
  side: number;
  /** A stable function, as `keyOf` is. It gives its tile a key. */
  renderTile(item: Item): ReactNode;
}

const rowKey = ({ key }: { key: string }) => key;

/** Three columns of titles, of which only the rows in sight are mounted. */
export function PosterGrid<Item>({ items, keyOf, size, side, renderTile, ...list }: PosterGridProps<Item>) {
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(items.length / COLUMNS) }, (_, row) => {
        const tiles = items.slice(row * COLUMNS, (row + 1) * COLUMNS);
        return { key: tiles.map(keyOf).join(), tiles };
      }),
    [items, keyOf],
  );
  const renderRow = useCallback(
    ({ item }: { item: Row<Item> }) => (
      <View style={[styles.row, { paddingHorizontal: side }]}>
        <TextScaleLimit most={size / WIDTH_PER_TEXT_SCALE}>{item.tiles.map(renderTile)}</TextScaleLimit>
      </View>
    ),
    [side, size, renderTile],
  );
  return (
    <List<Row<Item>>
      {...list}
      items={rows}
      keyOf={rowKey}
      renderItem={renderRow}
      estimatedHeight={Math.round(size * 1.5) + 80}
      paddingBottom={20}
    />
  );
}

/** Their outlines, at the same places. */
export const PostersComing = ({ side }: { side: number }) => (
  <View style={{ paddingHorizontal: side }}>
    <Loading kind="posters" />
  </View>
);

const styles = StyleSheet.create({ row: { flexDirection: 'row', gap: GAP, paddingBottom: 20 } });
