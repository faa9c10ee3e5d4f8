import { createContext, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { UNREAD_MS } from '@/platform/touch/secondTap';
import { InSight } from '../../table/InSight';
import { useArcadeCopy } from '../../ui';
import { Chip } from './Chip';
import { Laid } from './useLaidGame';

export interface VerdictProps {
  text: string;
  size?: number;
}

/** The line under a board that tells how the game stands. */
export const Verdict = ({ text, size = 18 }: VerdictProps) => (
  <Text aria-live="polite" size={size} weight="bold" tone="fg" style={styles.line}>
    {text}
  </Text>
);

/** How a game asks the host for the next one. */
export const NewGame = createContext<() => void>(() => {});

/** How the game has ended, with the score, whose card a low page has scrolled away, and the next game beside it. */
export function Closing(verdict: VerdictProps) {
  const { copy } = useArcadeCopy();
  const newGame = useContext(NewGame);
  const score = useContext(Laid).score.use();
  // It comes where the game's buttons were, and whoever still taps these wants no new game.
  const [read, setRead] = useState(false);
  useAfter(null, UNREAD_MS, () => setRead(true));
  return (
    <InSight when="ended">
      <View style={styles.closing}>
        <View style={styles.result}>
          <Verdict {...verdict} />
          <Text size={12} weight="semibold" tone="quiet">
            {copy('Score {score}', 'النقاط {score}', { score })}
          </Text>
        </View>
        <Chip on label={copy('New game', 'لعبة جديدة')} disabled={!read} onPress={newGame} />
      </View>
    </InSight>
  );
}

const styles = StyleSheet.create({
  line: { flexShrink: 1, textAlign: 'center' },
  result: { flexShrink: 1, alignItems: 'center' },
  closing: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
});
