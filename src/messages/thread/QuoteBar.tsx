/*
 * Draws a box with a coloured strip, a heading and a summary, each cut to one line. The text
 * becomes a button only where `onPress` is given. The close button stands beside it, not inside,
 * so closing does not also press the text.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

export interface QuoteBarProps {
  heading: string;
  summary: string;
  onPress?(): void;
  /**
   * The close button shows only an icon, so this is its name for a screen reader. Pass it along
   * with `onClose`.
   */
  closeLabel?: string;
  /** Without it there is no close button. */
  onClose?(): void;
  style?: StyleProp<ViewStyle>;
}

/** A message named in two lines: the pinned one, or the one that is being answered or edited. */
export function QuoteBar({ heading, summary, onPress, closeLabel, onClose, style }: QuoteBarProps) {
  const { token } = useZuiTheme();
  const lines = (
    <>
      <Text numberOfLines={1} size={12} weight="semibold" tone="accent" style={styles.line}>
        {heading}
      </Text>
      <Text numberOfLines={1} size={12} tone="quiet" style={styles.line}>
        {summary}
      </Text>
    </>
  );
  return (
    <View style={[styles.box, { backgroundColor: token('bg2'), borderColor: token('border') }, style]}>
      <View style={[styles.mark, { backgroundColor: token('accent') }]} />
      {onPress ? (
        <Tap role="button" label={`${heading}: ${summary}`} onPress={onPress} style={styles.lines}>
          {lines}
        </Tap>
      ) : (
        <View style={styles.lines}>{lines}</View>
      )}
      {onClose && (
        <Tap role="button" label={closeLabel} onPress={onClose} style={styles.close}>
          <Icon name="close" size={18} color={token('fg3')} />
        </Tap>
      )}
    </View>
  );
}

/**
 * The mark has no height of its own: the row stretches it to that of the box, and `overflow` clips
 * it to the rounded corners.
 */
const styles = StyleSheet.create({
  box: { flexDirection: 'row', borderRadius: 12, borderWidth: 1, overflow: 'hidden' },
  mark: { width: 3 },
  lines: { flex: 1, paddingVertical: 7, paddingHorizontal: 10 },
  line: { alignSelf: 'flex-start', maxWidth: '100%' },
  close: { width: 44, alignItems: 'center', justifyContent: 'center' },
});
