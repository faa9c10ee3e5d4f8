/*
 * Renders a row of nine keys, one for each digit, with the number of times the board still lacks
 * it. Presses and typed digits both end in onDigit, and both are held back once that number is 0.
 * The numbers are worked out from the board on each render, so the pad keeps no state of its own.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { useArcadeCopy, usePanel } from '../../ui';
import { useKeys } from '../host';
import { DIGITS } from './Grid';

export interface PadProps {
  board: readonly number[];
  onDigit(digit: number): void;
}

const KEYS = DIGITS.map(String);

/** The nine digits, which can be typed as well, each over the number of times that it is still missing. */
export const Pad = memo(function Pad({ board, onDigit }: PadProps) {
  const { copy } = useArcadeCopy();
  const panel = usePanel();
  // Empty cells hold 0 and count for no digit. Seven 4s on the board give 9 - 7 = 2.
  const missing = (digit: number) => 9 - board.filter((placed) => placed === digit).length;
  useKeys(KEYS, (key, change) => {
    // A typed digit does not go through the disabled key, so the limit has to be checked here
    // again.
    if (change === 'down' && missing(Number(key)) > 0) onDigit(Number(key));
  });
  return (
    <View style={styles.pad}>
      {DIGITS.map((digit) => {
        const left = missing(digit);
        return (
          <Tap
            key={digit}
            role="button"
            label={copy('{digit}, {left} left', '{digit}، باقي {left}', { digit, left })}
            disabled={left === 0}
            onPress={() => onDigit(digit)}
            style={[panel, styles.key, left === 0 && styles.used]}
            pressedStyle={styles.pressed}
          >
            <Text size={22} weight="bold" tone="fg" style={styles.digit}>
              {digit}
            </Text>
            <Text size={9} weight="semibold" tone="quiet" style={styles.left}>
              {left}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  pad: { flexDirection: 'row', gap: 4 },
  key: { flex: 1, minHeight: 52, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  digit: { lineHeight: 28 },
  left: { lineHeight: 12 },
  used: { opacity: 0.3 },
  pressed: { opacity: 0.6 },
});
