/*
 * Names a contract in one colour: the label of its mode and, for Hokum with a known suit, the
 * suit's sign at the same size; a trump suit that comes with another mode is not drawn.
 */
import { Text } from '@/design/Text';
import { Phrase } from '../../cards/lines';
import { Suit } from '../../cards/Suit';
import { useArcadeCopy } from '../../ui';
import type { BalootMode, BalootSuit } from '../cards';
import { CALL_LABELS } from './reading';

interface ContractProps {
  mode: BalootMode;
  trumpSuit: BalootSuit | null;
  color: string;
  size?: number;
}

export function Contract({ mode, trumpSuit, color, size = 12 }: ContractProps) {
  const { pick } = useArcadeCopy();
  return (
    <Phrase>
      <Text size={size} weight="bold" style={{ color }}>
        {pick(CALL_LABELS[mode])}
      </Text>
      {mode === 'hokum' && trumpSuit && <Suit suit={trumpSuit} size={size} color={color} />}
    </Phrase>
  );
}
