/*
 * Two views of the colour in play: a pill that tells which one to follow, and a dialog that asks
 * for one after a wild card. Both take tints and names from the same tables, so a colour looks and
 * reads alike in each. The pill reads the table state, while the dialog knows nothing of it and
 * only reports the choice.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { TurnClock } from '../../cards/lines';
import type { ArcadeRoom } from '../../table/room';
import { Dialog, useArcadeCopy, useInk } from '../../ui';
import type { ZembOneColor } from '../cards';
import type { ZembOneView } from '../view';
import { ONE_COLORS, ONE_NAMES, ONE_TINT } from './looks';

/** The colour to follow, the direction of play and the time left. */
export function ColorPill({ table }: { table: ArcadeRoom<ZembOneView> }) {
  const { copy, pick } = useArcadeCopy();
  const { activeColor, direction } = table.state;
  // These tables have no entry for 'wild', so the active colour has to be one of the four real
  // ones, also after a wild card.
  const color = ONE_TINT[activeColor];
  const name = pick(ONE_NAMES[activeColor]);
  // The border and dot keep the pure tint; text and icon use a form of it meant for reading.
  const ink = useInk()(color);
  // At direction 1 the icon stands as drawn; at -1 another icon is used and mirrored left to
  // right.
  return (
    <View style={[styles.pill, { borderColor: color }]}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text size={13} weight="bold" style={{ color: ink }}>
        {copy('Active: {name}', 'اللون: {name}', { name })}
      </Text>
      <View style={{ transform: [{ scaleX: direction }] }}>
        <Icon name={direction === 1 ? 'refresh' : 'reload'} size={15} color={ink} />
      </View>
      {table.status === 'playing' && <TurnClock table={table} />}
    </View>
  );
}

/**
 * Picking a colour does not close the dialog by itself: the caller does that in onPick. Wild is
 * not among the choices.
 */
export function ColorPicker({ onPick, close }: { onPick(color: ZembOneColor): void; close(): void }) {
  const { copy, pick } = useArcadeCopy();
  return (
    <Dialog title={copy('Choose the colour', 'اختار اللون')} close={close}>
      <View style={styles.choices}>
        {ONE_COLORS.map((color) => (
          <Tap
            key={color}
            role="button"
            onPress={() => onPick(color)}
            style={styles.choice}
            pressedStyle={styles.pressed}
          >
            <View style={[styles.disc, { backgroundColor: ONE_TINT[color] }]} />
            <Text numberOfLines={1} size={12} weight="bold" tone="fg">
              {pick(ONE_NAMES[color])}
            </Text>
          </Tap>
        ))}
      </View>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: 7,
    minHeight: 30,
    paddingHorizontal: 12,
    borderRadius: 15,
    borderWidth: 1.5,
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
  choices: { flexDirection: 'row' },
  choice: { flex: 1, alignItems: 'center', gap: 6, paddingVertical: 6 },
  disc: { width: 38, height: 38, borderRadius: 19 },
  pressed: { opacity: 0.7 },
});
