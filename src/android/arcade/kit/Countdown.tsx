import { serverNow } from '@/core/time/serverNow';
import { useNow } from '@/core/time/whileShown';
import { Text } from '@/design/Text';
import { useCueOn } from './useCueOn';

/** In a tight row its neighbour gives way. */
const WHOLE = { flexShrink: 0 };

export interface CountdownProps {
  /** In epoch milliseconds on the server's clock. */
  deadline: number;
  size?: number;
  /** Where another one counts the same time, or nobody is to hurry. */
  silent?: boolean;
}

/** The seconds left of a turn; the last five are heard. */
export function Countdown({ deadline, size = 10, silent }: CountdownProps) {
  // The tick only asks for a drawing: a turn that has just begun must not be counted from the tick before it.
  useNow(1000);
  const seconds = Math.max(0, Math.ceil((deadline - serverNow()) / 1000));
  useCueOn(!silent && seconds <= 5 && seconds, seconds <= 3 ? 'countdownUrgent' : 'countdown');
  return (
    <Text numberOfLines={1} size={size} weight="bold" tone="quiet" style={WHOLE}>
      {`· ${seconds}s`}
    </Text>
  );
}
