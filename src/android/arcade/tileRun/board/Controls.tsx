/*
 * Draws the keys for a turn of Tile Run, the pills for selected tiles and the options menu. The
 * turn is arranged in a local draft, `turn`, and nothing of it is sent until the large key is
 * tapped. `commitError` then decides what that key does: a changed draft without an error is
 * played, anything else is dropped and a tile is drawn. Moves leave through `play`, while sorting
 * and opening the menu are left to the parent.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme, zuiKinds } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { ArcadeRoom, TableMove, TileRunMenuEntry } from '../../table/room';
import { CenteredCard, useArcadeCopy, usePanel } from '../../ui';
import type { TileRunView } from '../view';
import { commitError, tableIdsOf } from './draft';
import type { RackOrder } from './rackSlots';
import type { TurnDraft } from './useTurnDraft';

/**
 * Marks the large key only while a tap would play the draft and not draw.
 */
const READY = '#34E082';

interface ControlsProps {
  table: ArcadeRoom<TileRunView>;
  turn: TurnDraft;
  /**
   * Holds back undo, reset and the large key. Sorting, the menu and the auto key work without it.
   */
  enabled: boolean;
  /** Whether the server plays for the viewer; absent where it cannot. */
  auto?: boolean;
  /**
   * Held by the parent; the sort keys only show it and ask for another.
   */
  order: RackOrder;
  sort(order: RackOrder): void;
  /** Something in the menu is new. */
  hasNews: boolean;
  openMenu(): void;
  play(move: TableMove): void;
}

export function Controls({
  table,
  turn,
  enabled,
  auto,
  order,
  sort,
  hasNews,
  openMenu,
  play,
}: ControlsProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { state, mySeat } = table;
  // An untouched draft has nothing to undo and can never be complete, so the large key then offers
  // to draw.
  const undoable = enabled && turn.changed;
  // `commitError` needs a seat, so a viewer without one is ruled out first. Null from it means
  // that the draft may be played.
  const complete = undoable && mySeat !== null && commitError(state, mySeat, turn.draft) === null;
  // Follows `isMyTurn`, not `enabled`: on the viewer's own turn a disabled key keeps its colour
  // and is only faded to half.
  const [fill, ink] = complete
    ? [READY, '#000000']
    : table.isMyTurn
      ? [token('accent'), token('on-accent')]
      : [token('bg3'), token('fg')];

  function endTurn() {
    // The whole table is sent as it should stand after the turn, not just the tiles that were
    // moved.
    if (complete) return play({ action: 'commit_table', nextTableTileIds: tableIdsOf(turn.draft) });
    // Drawing gives up the unfinished arrangement, so the draft is reset before the move is sent.
    // With tiles laid out that `commitError` still objects to, a tap here takes them back and
    // draws.
    turn.restart();
    play({ action: 'draw_tile' });
  }

  // The default also applies when undefined is passed, as the options key does while there is no
  // news.
  const icon = (name: IconName, tint = token('fg')) => <Icon name={name} size={17} color={tint} />;
  // The digits show the order at a glance, 789 for a run and 777 for a group; `label` says it in
  // words.
  const sorter = (by: RackOrder, digits: string, label: string) => (
    <Key label={label} selected={order === by} onPress={() => sort(by)}>
      <Text size={13} weight="bold" tone={order === by ? 'accent' : 'fg'}>
        {digits}
      </Text>
    </Key>
  );
  const left = state.poolCount;

  // A fragment, so that the keys are direct children of the parent's column or row and can share
  // its length by their flex.
  return (
    <>
      <Key
        label={copy('Tile Run options', 'خيارات')}
        hint={hasNews ? copy('Something is new', 'وصلك جديد') : undefined}
        onPress={openMenu}
      >
        {icon('ellipsis-horizontal', hasNews ? zuiKinds.reaction : undefined)}
      </Key>
      {sorter('runs', '789', copy('Sort by runs', 'رتّب سلاسل'))}
      {sorter('groups', '777', copy('Sort by groups', 'رتّب مجموعات'))}
      <Key label={copy('Undo', 'تراجع')} disabled={!undoable} onPress={turn.undo}>
        {icon('arrow-undo')}
      </Key>
      <Key label={copy('Reset turn', 'رجّع الدور')} disabled={!undoable} onPress={() => turn.restart()}>
        {icon('refresh')}
      </Key>
      <Key
        label={
          complete
            ? copy('Play turn', 'العب الدور')
            : copy('Draw a tile, {left} left', 'اسحب حجر، باقي {left}', { left })
        }
        disabled={!enabled}
        onPress={endTurn}
        style={{ flex: 1.7, backgroundColor: fill, borderWidth: 0, opacity: enabled ? 1 : 0.5 }}
      >
        <Icon name={complete ? 'checkmark' : 'add'} size={24} color={ink} />
        <Text size={11} weight="bold" style={{ color: ink }}>
          {`▮ ${left}`}
        </Text>
      </Key>
      {auto !== undefined && (
        <Key
          onPress={() => play({ action: auto ? 'resume' : 'toggle_auto' })}
          style={auto ? { backgroundColor: token('accent'), borderWidth: 0 } : undefined}
        >
          <Text size={11} weight="bold" tone={auto ? 'on-accent' : 'fg'} style={styles.centered}>
            {auto ? copy("I'm back", 'رجعت') : copy('Auto', 'تلقائي')}
          </Text>
        </Key>
      )}
    </>
  );
}

/**
 * All but `style` is passed straight on to `Tap`. The auto key gives no `label`, since its text
 * already says what it does.
 */
interface KeyProps {
  label?: string;
  hint?: string;
  selected?: boolean;
  disabled?: boolean;
  style?: ViewStyle;
  onPress(): void;
  children: ReactNode;
}

/** The keys share out their column, or their row, between them. */
function Key({ style, ...tap }: KeyProps) {
  // Later styles win, so the caller's `style` comes last. The large key relies on this: when
  // disabled, its own opacity of 0.5 replaces the 0.4 of `dimmed`, and its fill replaces that of
  // the panel.
  return (
    <Tap
      role="button"
      {...tap}
      style={[styles.key, usePanel(), tap.disabled && styles.dimmed, style]}
      pressedStyle={tap.disabled ? undefined : styles.pressed}
    />
  );
}

/** What can be done with the selected tiles. */
export function Pills({ entries }: { entries: TileRunMenuEntry[] }) {
  // Read once here and not inside the map, since a hook may not be called a varying number of
  // times.
  const panel = usePanel();
  // The labels serve as React keys, so no two entries may share one.
  return (
    <View style={styles.pills}>
      {entries.map(({ label, run }) => (
        <Tap
          key={label}
          role="button"
          onPress={run}
          style={[styles.pill, panel]}
          pressedStyle={styles.pressed}
        >
          <Text size={13} weight="bold" tone="fg">
            {label}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

export function Menu({ entries, close }: { entries: TileRunMenuEntry[]; close(): void }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  return (
    <CenteredCard beside={copy('Close', 'إغلاق')} dim={0.5} onClose={close} style={styles.menu}>
      <ScrollView role="menu">
        {entries.map(({ label, run, destructive, isNew }) => (
          <Tap
            key={label}
            role="menuitem"
            style={styles.entry}
            pressedStyle={{ backgroundColor: token('bg3') }}
            onPress={() => {
              // Closes first, so that an entry which opens something itself has the last word.
              close();
              run();
            }}
          >
            <Text size={15} weight="semibold" style={styles.entryLabel} tone={destructive ? 'accent' : 'fg'}>
              {label}
            </Text>
            {isNew && <Icon name="chatbubble" size={17} color={zuiKinds.reaction} />}
          </Tap>
        ))}
      </ScrollView>
    </CenteredCard>
  );
}

/**
 * Each key takes one part of the length and the large key 1.7. That makes 7.7 parts in all with
 * the auto key and 6.7 without it.
 */
const styles = StyleSheet.create({
  key: { flex: 1, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  dimmed: { opacity: 0.4 },
  pressed: { opacity: 0.7 },
  centered: { textAlign: 'center' },
  pills: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  pill: { minHeight: 32, paddingHorizontal: 14, borderRadius: 16, justifyContent: 'center' },
  menu: { width: 280 },
  entryLabel: { flex: 1 },
  entry: { minHeight: 44, paddingHorizontal: 18, alignItems: 'center', flexDirection: 'row', gap: 8 },
});
