/*
 * Draws the players of a table as a grid of cells, each with avatar, name, an optional note and
 * whatever the caller puts beneath it. It holds no state: the caller decides which seats can be
 * picked and which are marked, and must pass a pick back in `picked` for it to show. Picking and
 * opening a player have separate conditions, so a cell may allow either, both or neither.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { SmallPrint } from '../../cards/SmallPrint';
import type { Seat } from '../../seats';
import { type ArcadeRoom, type ArcadeSeat, seatAt, seatName } from '../../table/room';
import { useArcadeCopy } from '../../ui';
import type { RosterEntry } from './town';

const AVATAR = { size: 32 };

interface RosterProps {
  table: ArcadeRoom;
  entries: RosterEntry[];
  /**
   * This list alone decides what a tap may pick; `alive` changes only the look of a cell.
   */
  pickable: Seat[];
  /**
   * Seats to mark, one or several. A number that no entry has marks nothing.
   */
  picked: Seat[];
  /** For a game whose log speaks of "Seat 3". */
  numbered?: boolean;
  onPick(seat: Seat): void;
  onPlayer?(seat: ArcadeSeat): void;
  /**
   * Drawn below the cell and outside its `Tap`, so a button in it has its own presses.
   */
  footer?(seat: Seat): ReactNode;
}

/**
 * The players in two columns. A tap only ever picks: by night everybody taps on until the day breaks, and would report or
 * block whoever then stands there. Holding opens a player.
 */
export function Roster({
  table,
  entries,
  pickable,
  picked,
  numbered,
  onPick,
  onPlayer,
  footer,
}: RosterProps) {
  const { copy } = useArcadeCopy();
  const { token, alpha } = useZuiTheme();
  // Cells are keyed by seat, so a seat may stand in `entries` only once.
  return (
    <View style={styles.grid}>
      {entries.map(({ seat, alive, note, tone }) => {
        const sitter = seatAt(table, seat);
        const name = seatName(table, seat);
        // Exists only when the caller wants it, the seat has a sitter with a user id, and it is
        // not the viewer's own. The hint and the long press both hang on it, so the hint is not
        // given where holding does nothing.
        const open = onPlayer && sitter?.userId && seat !== table.mySeat ? () => onPlayer(sitter) : undefined;
        // A seat that cannot be picked but can be opened stays enabled, with no `onPress`: a tap
        // does nothing there, and holding still works. With neither, the cell is disabled.
        const canPick = pickable.includes(seat);
        // Does not depend on `canPick`, so a choice stays marked after picking has closed.
        const chosen = picked.includes(seat);
        return (
          <View key={seat} style={styles.place}>
            <Tap
              role="button"
              label={note ? `${name}, ${note}` : name}
              disabled={!canPick && !open}
              selected={chosen}
              hint={open && copy('Hold to report', 'طوّل للتبليغ')}
              onPress={canPick ? () => onPick(seat) : undefined}
              onLongPress={open}
              style={[
                styles.cell,
                chosen && styles.chosen,
                {
                  backgroundColor: chosen ? alpha('accent', 0.12) : token('bg2'),
                  borderColor: token(chosen || canPick ? 'accent-ink' : 'border'),
                },
                !alive && styles.dead,
              ]}
            >
              <View>
                <ZuiAvatar name={name} imageUri={mediaUrl(sitter?.avatarUrl)} metrics={AVATAR} />
                {numbered && (
                  <View style={[styles.number, { backgroundColor: token('fg') }]}>
                    <SmallPrint>
                      <Text allowFontScaling={false} size={10} weight="bold" tone="bg">
                        {String(seat + 1)}
                      </Text>
                    </SmallPrint>
                  </View>
                )}
              </View>
              <View style={styles.words}>
                <Text
                  numberOfLines={1}
                  size={13}
                  weight="bold"
                  tone="fg"
                  style={[styles.line, !alive && styles.struck]}
                >
                  {name}
                </Text>
                {!!note && (
                  <Text
                    numberOfLines={2}
                    size={11}
                    weight="semibold"
                    style={[styles.line, { color: tone ?? token('quiet') }]}
                  >
                    {note}
                  </Text>
                )}
              </View>
            </Tap>
            {footer?.(seat)}
          </View>
        );
      })}
    </View>
  );
}

/**
 * Two places of 48.5% leave 3% of the row, which `space-between` turns into the gap between the
 * columns. `chosen` keeps border and padding at the same sum, 2.5 + 6.5 for 1 + 8, so marking a
 * cell does not move its contents.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 8 },
  place: { width: '48.5%', gap: 4 },
  cell: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 56,
    paddingHorizontal: 8,
    borderRadius: 12,
    borderWidth: 1,
  },
  chosen: { borderWidth: 2.5, paddingHorizontal: 6.5 },
  dead: { opacity: 0.5 },
  number: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    minWidth: 16,
    height: 16,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  words: { flex: 1 },
  line: { textAlign: 'left' },
  struck: { textDecorationLine: 'line-through' },
});
