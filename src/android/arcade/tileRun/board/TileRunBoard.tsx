/*
 * Puts a running match together on the whole screen and shares out the viewer's turn among its
 * parts. `useTileHand` supplies the draft, the selection, the rack's slots and the refs, and this
 * component passes them to the table, the rack and the controls. The sets and the rack are drawn
 * from the draft, whereas seats, events and the last played tiles come from the state of the
 * match. Tile sizes are worked out here from the space between the side columns, so table and rack
 * get theirs from one calculation.
 */
import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { storedValue } from '@/core/data/storedValue';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { ownColors } from '@/platform/views/ownColors';
import { StatusBar } from '@/platform/views/statusBar';
import { useLandscape } from '@/platform/window/landscape';
import { Phrase } from '../../cards/lines';
import {
  type ArcadeRoom,
  eventLine,
  type FullScreenBoardProps,
  isOutOfMatch,
  type TileRunMenuEntry,
} from '../../table/room';
import { Banner, useArcadeCopy } from '../../ui';
import type { TileRunView } from '../view';
import { Controls, Menu, Pills } from './Controls';
import { hintedTiles } from './draft';
import { rackColumns } from './rackSlots';
import { Seats } from './Seats';
import { TableCanvas } from './TableCanvas';
import { CarriedTile } from './Tile';
import { Rack, SetRow } from './tileRows';
import { useTileHand } from './useTileHand';
import { tileWidths } from './world';

/**
 * Both a style and a term in the width of the middle, which would be wrong if just one of them
 * changed.
 */
const SIDE = 70;

/**
 * Kept outside the component, so the choice outlives a match.
 */
const organizedRows = storedValue('zemb.arcade.tilerun.organized', {
  fallback: false,
  // Any stored text other than `1` reads as free placement.
  parse: (text) => text === '1',
  format: (organized) => (organized ? '1' : '0'),
});

/** A running match, over the whole screen: the seats, the table with the rack under it, and the controls. */
export function TileRunBoard({
  table,
  busy,
  offline,
  notice,
  menu,
  play,
  onPlayer,
}: FullScreenBoardProps<TileRunView>) {
  // What opens over the match, by a notification say, stands upright and has the clock above it.
  const inFront = useIsFocused();
  useLandscape(inFront);
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // The window's width serves for the first drawing, until the board has been measured.
  const window = useWindowDimensions();
  // The system's buttons may stand beside the app.
  const [width, setWidth] = useState(window.width);
  const insets = useSafeAreaInsets();
  const organized = organizedRows.use();
  const { state, mySeat } = table;
  const tiles = useTileHand(table, busy);
  const { turn, rack, auto, enabled, melded, hand, register } = tiles;
  // The draft is the viewer's arrangement of table and rack, which can differ from `state` until
  // it is played.
  const { draft, selected } = turn;
  const [menuOpen, setMenuOpen] = useState(false);
  /** The turn in which the hint found nothing. */
  const [hopeless, setHopeless] = useState<string | null>(null);

  // Restarts the turn with the tiles found, also when there are none. A failure is remembered
  // under the key of the turn, so its banner goes by itself when the key changes, and a later hint
  // that finds something clears it. Without a seat there is no rack to look at, and nothing is
  // found.
  function hint() {
    const found = mySeat === null ? [] : hintedTiles(state, mySeat);
    turn.restart(found);
    setHopeless(found.length === 0 ? turn.key : null);
  }

  // A list of one entry or none, to be spread into a menu, so an entry that does not apply leaves
  // no gap.
  const offer = (when: boolean, label: string, run: () => void): TileRunMenuEntry[] =>
    when ? [{ label, run }] : [];
  // `every` is true for an empty selection, so the first entry would be offered with nothing
  // selected; the pills are therefore drawn only when `selected` has tiles. Going back to the rack
  // needs tiles that are the viewer's own and all lie on the table: one rack tile among them
  // withdraws the offer.
  const pills = [
    ...offer(selected.every(tiles.mayMove), copy('New set', 'مجموعة جديدة'), () =>
      turn.move(selected, 'new'),
    ),
    ...offer(
      selected.every(tiles.isOwn) && !selected.some(tiles.inRack),
      copy('Back to rack', 'رجّعها للرف'),
      () => turn.move(selected, 'rack'),
    ),
    { label: copy('Cancel', 'إلغاء'), run: turn.deselect },
  ];
  // The second label names the arrangement that a press leads to, not the present one.
  const ownMenu = [
    ...offer(enabled, copy('Hint', 'تلميح'), hint),
    {
      label: organized ? copy('Free placement', 'رتّب على كيفك') : copy('Organized rows', 'صفوف مرتبة'),
      run: () => void organizedRows.set(!organized),
    },
  ];

  // A window that cannot be turned has the seats above the table, and the controls below the rack.
  const upright = window.height > window.width;
  // Takes off what stands beside the middle: two columns of 70 and two gaps of 8, or upright the
  // padding of 4 on both sides. A width of 800 without insets leaves 644, and an upright 400
  // leaves 392. These numbers repeat the styles below and have to follow them.
  const middle = width - insets.left - insets.right - (upright ? 8 : 2 * SIDE + 16);
  // The rack's columns count as well, because tiles can be spread over more of them than usual.
  const widths = tileWidths({ width: middle, height: window.height }, rackColumns(rack.slots));
  // Margins, so that they add to the padding in `stacked` and `sideBySide` instead of competing
  // with it. The background belongs to the view outside and still reaches the edges of the screen.
  const safe = {
    marginTop: insets.top,
    marginRight: insets.right,
    marginBottom: insets.bottom,
    marginLeft: insets.left,
  };
  // The sets and the rack get the same selection and hand, so a tile answers a touch alike in
  // both.
  const rows = { selected, enabled, hand, register };

  // The carried tile comes after the layout, which puts it above table and rack, and outside the
  // margins, so its translation counts from the corner of the board. `auto` is withheld offline,
  // from a viewer without a seat and from one who is out of the match. A notice takes the place of
  // the standing line.
  return (
    <View
      ref={register('board')}
      collapsable={false}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.fill, ownColors, { backgroundColor: token('bg') }]}
    >
      <StatusBar hidden={inFront} />
      <View style={[styles.fill, safe, upright ? styles.stacked : styles.sideBySide]}>
        <View style={[styles.seats, upright ? styles.across : styles.side]}>
          <Seats table={table} offline={offline} onPlayer={onPlayer} />
        </View>
        <View style={styles.middle}>
          {hopeless === turn.key && (
            <Banner
              text={
                // It looks for no play that borrows tiles from the table, and there often is one.
                melded
                  ? copy(
                      'No easy play: rearrange the table, or draw.',
                      'ما فيه نزلة سهلة: غيّر ترتيب الطاولة، أو اسحب.',
                    )
                  : copy('Nothing to put down: draw.', 'ما عندك شي تنزله: اسحب.')
              }
            />
          )}
          {notice ? <Banner text={notice} /> : <Standing table={table} />}
          <TableCanvas
            // The phone turns a moment after the board has opened, and its sets were laid out for the narrow side.
            key={String(upright)}
            ref={tiles.canvas}
            floorRef={register('floor')}
            sets={draft.table}
            tile={widths.table}
            organized={organized}
            hint={
              melded
                ? copy('Drag tiles or a run here', 'اسحب الأحجار هنا')
                : copy('Open with 30+ points', 'افتح بـ٣٠ نقطة أو أكثر')
            }
            render={(set) => (
              <SetRow
                {...rows}
                set={set}
                width={widths.table}
                played={state.lastModifiedTileIds}
                addSelection={() => turn.move(selected, { set: set.id })}
              />
            )}
          />
          {enabled && selected.length > 0 && <Pills entries={pills} />}
          <Rack {...rows} tiles={draft.rack} slots={rack.slots} width={widths.rack} />
        </View>
        <View style={[styles.keys, upright ? styles.keyRow : styles.keyColumn]}>
          <Controls
            table={table}
            turn={turn}
            enabled={enabled}
            auto={offline || mySeat === null || isOutOfMatch(table) ? undefined : auto}
            order={rack.order}
            sort={rack.sort}
            hasNews={menu.some(({ isNew }) => isNew)}
            openMenu={() => setMenuOpen(true)}
            play={play}
          />
        </View>
      </View>
      <CarriedTile ref={tiles.ghost} width={widths.rack} />
      {menuOpen && <Menu entries={[...ownMenu, ...menu]} close={() => setMenuOpen(false)} />}
    </View>
  );
}

/** Whose turn it is, if the viewer's, and what happened last. */
function Standing({ table }: { table: ArcadeRoom<TileRunView> }) {
  const { copy, pick } = useArcadeCopy();
  // Undefined before the first event, and then the rule for opening is shown instead.
  const latest = table.state.events.at(-1);
  return (
    <View aria-live="polite">
      <Phrase style={styles.status}>
        {table.isMyTurn && (
          <Text size={13} weight="bold" tone="accent">
            {copy('Your turn', 'دورك')}
          </Text>
        )}
        <Text numberOfLines={1} size={12} weight="semibold" tone="quiet" style={styles.event}>
          {latest ? pick(eventLine(latest)) : copy('Open with 30 points or more.', 'افتح بـ٣٠ نقطة أو أكثر.')}
        </Text>
      </Phrase>
    </View>
  );
}

/**
 * `minHeight` keeps the status line from shrinking below 20 as its texts change. The middle takes
 * the room that seats and keys leave, in either direction.
 */
const styles = StyleSheet.create({
  fill: { flex: 1, overflow: 'hidden' },
  sideBySide: { flexDirection: 'row', gap: 8, paddingVertical: 6 },
  stacked: { gap: 8, paddingHorizontal: 4, paddingVertical: 8 },
  seats: { justifyContent: 'space-evenly' },
  side: { width: SIDE },
  across: { flexDirection: 'row' },
  middle: { flex: 1, gap: 4 },
  status: { gap: 8, minHeight: 20 },
  event: { flexShrink: 1 },
  keys: { gap: 5 },
  keyColumn: { width: SIDE, paddingRight: 8 },
  keyRow: { flexDirection: 'row', height: 52 },
});
