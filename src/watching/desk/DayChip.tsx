/*
 * Draws one day of a calendar as a tall chip: the number in a circle, the short weekday, and dots
 * for its releases. It keeps no state; the parent says which day is selected and handles the
 * press.
 */
import { StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { dayInWords } from './calendar';

export interface DayChipProps {
  day: string;
  /**
   * Shown as three dots at most: 0 gives none, 2 gives two, and 5 gives three.
   */
  releases: number;
  isToday: boolean;
  selected: boolean;
  onPress(): void;
}

export function DayChip({ day, releases, isToday, selected, onPress }: DayChipProps) {
  const { token, alpha } = useZuiTheme();
  const { ar } = useCopy();
  // Selection wins over today. A selected chip is filled with the accent colour; today, when not
  // selected, has only an accent border, slightly thicker than the others.
  const outline = {
    backgroundColor: token(selected ? 'accent' : 'bg2'),
    borderColor: token(selected || isToday ? 'accent' : 'border'),
    borderWidth: isToday && !selected ? 1.2 : 1,
  };
  return (
    <Tap role="button" selected={selected} onPress={onPress} style={[styles.chip, outline]}>
      <View style={[styles.circle, { backgroundColor: selected ? '#FFFFFF' : alpha('fg', 0.08) }]}>
        <Text size={13} weight="bold" style={{ color: selected ? '#111111' : token('fg') }}>
          {dayInWords(day, ar, { day: 'numeric' })}
        </Text>
      </View>
      <Text size={10.5} weight="semibold" tone={selected ? 'on-accent' : 'quiet'}>
        {dayInWords(day, ar, { weekday: 'short' })}
      </Text>
      <View style={styles.dots}>
        {[0, 1, 2].slice(0, releases).map((dot) => (
          <View
            key={dot}
            style={[styles.dot, { backgroundColor: token(selected ? 'on-accent' : 'accent-ink') }]}
          />
        ))}
      </View>
    </Tap>
  );
}

/**
 * The circle's radius is half its side, and the chip's large radius rounds its ends fully.
 */
const styles = StyleSheet.create({
  chip: { minWidth: 48, minHeight: 74, padding: 6, gap: 3, borderRadius: 999, alignItems: 'center' },
  circle: { width: 30, height: 30, borderRadius: 15, alignItems: 'center', justifyContent: 'center' },
  dots: { flexDirection: 'row', gap: 2.5 },
  dot: { width: 4.5, height: 4.5, borderRadius: 3 },
});
