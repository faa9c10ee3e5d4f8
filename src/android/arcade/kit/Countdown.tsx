import { useMemo } from 'react';
import { useNow } from '@/core/time/whileShown';
import { Text } from '@/design/Text';
import { clockSkew } from '../table/serverClock';
import { useCueOn } from './useCueOn';

/** In a tight row its neighbour gives way. */
const WHOLE = { flexShrink: 0 };

export interface CountdownProps {
  /** In epoch milliseconds on the server's clock. */
  deadline: number;
  /** The room's `serverNowMs`. */
  serverNow?: number;
  size?: number;
}

/** The seconds left of a turn; the last five are heard. */
export function Countdown({ deadline, serverNow, size = 10 }: CountdownProps) {
  // Measured once for each turn: a slower answer in between would make the seconds jump.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another deadline is another turn.
  const skew = useMemo(() => clockSkew(serverNow), [deadline]);
  // The tick only asks for a drawing: a turn that has just begun must not be counted from the tick before it.
  useNow(1000);
  const seconds = Math.max(0, Math.ceil((deadline - Date.now() - skew) / 1000));
  useCueOn(seconds <= 5 && seconds, seconds <= 3 ? 'countdownUrgent' : 'countdown');
  return (
    <Text numberOfLines={1} size={size} weight="bold" tone="fg2" style={WHOLE}>
      {`· ${seconds}s`}
    </Text>
  );
}
