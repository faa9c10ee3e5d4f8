// The lines of text around a card table.
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/design/Text';
import type { GameEvent } from '../seats';
import { type ArcadeRoom, eventLine, type TableState } from '../table/room';
import { Countdown, useArcadeCopy } from '../ui';

interface EventProps {
  table: ArcadeRoom<{ events: GameEvent[] }>;
  /** It is heard elsewhere. */
  silent?: boolean;
}

/** The latest event. */
export function EventLine({ table, silent }: EventProps) {
  const { pick } = useArcadeCopy();
  const event = table.state.events.at(-1);
  // Without the selector a phone draws the suits as emoji.
  const text = event ? pick(eventLine(event)).replace(/[♠♥♦♣]/g, '$&\ufe0e') : ' ';
  return (
    <Text
      aria-hidden={silent}
      aria-live={silent ? undefined : 'polite'}
      numberOfLines={1}
      size={12}
      tone="quiet"
      style={styles.event}
    >
      {text}
    </Text>
  );
}

export const TurnText = ({ text, mine, size = 14 }: { text: string; mine: boolean; size?: number }) => (
  <Text
    aria-live="polite"
    numberOfLines={1}
    size={size}
    weight="bold"
    tone={mine ? 'accent' : 'quiet'}
    style={styles.turn}
  >
    {text}
  </Text>
);

type TurnTimes = Pick<TableState, 'turnDeadlineAt' | 'autoPlaySeats'>;

/**
 * The seconds left of the turn, where a clock runs. A seat that plays by itself always has its last few: nobody is to hurry,
 * so they are not heard.
 */
export function TurnClock({ table, size }: { table: ArcadeRoom<TurnTimes>; size?: number }) {
  const { turnDeadlineAt, autoPlaySeats } = table.state;
  if (!turnDeadlineAt) return null;
  return <Countdown deadline={turnDeadlineAt} size={size} silent={autoPlaySeats?.includes(table.turnSeat)} />;
}

/** Words and pips that are read as one sentence, in the reader's direction. */
export function Phrase({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const { ar } = useArcadeCopy();
  return <View style={[styles.phrase, ar && styles.reversed, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  event: { textAlign: 'center' },
  turn: { flexShrink: 1 },
  phrase: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
  reversed: { flexDirection: 'row-reverse' },
});
