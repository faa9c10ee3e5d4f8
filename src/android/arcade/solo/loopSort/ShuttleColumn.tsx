/*
 * Draws one shuttle as a button: a column of slots with a count, or a tick once it is done, below
 * them. It keeps no game state; the parent gives the width and handles the press.
 */
import { StyleSheet, View } from 'react-native';
import { BLOCK_COLORS } from '@/android/arcade/kit/colors';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Lively, useArcadeCopy, useMotion, usePanel } from '../../ui';
import type { Shuttle } from './rules';

export interface ShuttleColumnProps {
  shuttle: Shuttle;
  /** From 1. */
  number: number;
  /**
   * Also how many slots are drawn, so a block beyond it would not show.
   */
  capacity: number;
  width: number;
  /**
   * For the whole game; a shuttle that is done refuses presses by itself.
   */
  disabled: boolean;
  onPress(): void;
}

export function ShuttleColumn({ shuttle, number, capacity, width, disabled, onPress }: ShuttleColumnProps) {
  const { token } = useZuiTheme();
  const { copy } = useArcadeCopy();
  const { pop, burst } = useMotion();
  const { blocks, done } = shuttle;
  return (
    <Tap
      role="button"
      label={copy(
        done ? 'Shuttle {number}, done' : 'Shuttle {number}, {count} of {capacity}',
        'العربة {number}',
        { number, count: blocks.length, capacity },
      )}
      disabled={disabled || done}
      onPress={onPress}
      style={[usePanel(), styles.shuttle, { width }, done && styles.done]}
      pressedStyle={styles.pressed}
    >
      {Array.from({ length: capacity }, (_, slot) => {
        // Slots run from the top down, blocks from the bottom up. With a capacity of 4 and blocks
        // 0,0,1, slot 0 reads index 3 and stays empty, slot 1 reads index 2, and slot 3 reads
        // index 0. The index never falls below 0, where `at` would count from the end. Colour 0 is
        // a real one, hence the test against undefined.
        const color = blocks.at(capacity - 1 - slot);
        return (
          <View key={slot} style={[styles.slot, { backgroundColor: token('bg') }]}>
            {color !== undefined && (
              <Lively
                key={color}
                entering={pop}
                exiting={burst}
                style={[styles.slot, { backgroundColor: BLOCK_COLORS[color] }]}
              />
            )}
          </View>
        );
      })}
      <Text size={11} weight="bold" tone="quiet" style={styles.caption}>
        {done ? '✓' : `${blocks.length}/${capacity}`}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  shuttle: { borderWidth: 1.5, borderRadius: 14, padding: 5, gap: 4 },
  done: { opacity: 0.4 },
  pressed: { transform: [{ scale: 0.96 }] },
  slot: { height: 30, borderRadius: 8 },
  caption: { textAlign: 'center', lineHeight: 16 },
});
