/*
 * Draws one chip that hands its own text to `say` when tapped, and is dimmed while pressed or
 * disabled.
 */
import { StyleSheet, type ViewStyle } from 'react-native';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { usePanel } from '../ui';

interface SayingProps {
  text: string;
  size: number;
  disabled: boolean;
  /**
   * Gets the text exactly as shown, so the label cannot differ from what is sent.
   */
  say(text: string): void;
  style: ViewStyle;
}

/** A ready-made phrase or emoji that one tap sends. */
export function Saying({ text, size, disabled, say, style }: SayingProps) {
  // The caller's style comes after the chip's and the panel's, so it can override both, such as
  // the minimum height of 44.
  return (
    <Tap
      role="button"
      disabled={disabled}
      onPress={() => say(text)}
      style={[styles.chip, usePanel(), style, disabled && styles.dimmed]}
      pressedStyle={styles.dimmed}
    >
      <Text numberOfLines={2} size={size} weight="bold" tone="fg" style={styles.text}>
        {text}
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  chip: { minHeight: 44, borderRadius: 10, justifyContent: 'center' },
  text: { textAlign: 'center' },
  dimmed: { opacity: 0.5 },
});
