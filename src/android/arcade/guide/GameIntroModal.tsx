import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';
import { CenteredCard, Slanted, useArcadeCopy } from '../ui';
import { GuideBody } from './GuideBody';
import { GAME_GUIDES } from './gameGuides';
import { useFirstTime } from './useFirstTime';
import type { GameGuide } from './walkthrough';

/** Explains a game over its screen, the first time that it is opened on this phone. */
export function GameIntroModal({ game }: { game?: string | null }) {
  const guide = game ? GAME_GUIDES[game] : undefined;
  return guide?.game ? <Intro guide={guide} /> : null;
}

function Intro({ guide }: { guide: GameGuide }) {
  const { copy } = useArcadeCopy();
  const { height } = useWindowDimensions();
  const [due, dismiss] = useFirstTime(`zemb.arcade.gameIntro.v1.${guide.game}`);
  if (!due) return null;
  return (
    <CenteredCard insistent close={dismiss} dim={0.68} style={{ maxHeight: 0.82 * height }}>
      <ScrollView contentContainerStyle={styles.body}>
        <GuideBody guide={guide} on="sheet" />
        <Slanted label={copy("Got it, let's play", 'تمام، يلا نلعب')} icon="play" onPress={dismiss} />
      </ScrollView>
    </CenteredCard>
  );
}

const styles = StyleSheet.create({ body: { padding: 18, gap: 16 } });
