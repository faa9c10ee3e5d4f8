import { useEffect } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useFirstTime } from '@/core/data/firstTime';
import { CenteredCard, Slanted, useArcadeCopy } from '../ui';
import { GuideBody } from './GuideBody';
import { GAME_GUIDES } from './gameGuides';
import type { GameGuide } from './walkthrough';

interface IntroProps {
  /** Is told whether the game has to wait: while the intro shows, or may yet come. */
  onHold?(held: boolean): void;
}

/** Explains a game over its screen, the first time that it is opened on this phone. */
export function GameIntroModal({ game, onHold }: IntroProps & { game?: string | null }) {
  const guide = game ? GAME_GUIDES[game] : undefined;
  return guide?.game ? <Intro guide={guide} onHold={onHold} /> : null;
}

function Intro({ guide, onHold }: IntroProps & { guide: GameGuide }) {
  const { copy, pick } = useArcadeCopy();
  const { height } = useWindowDimensions();
  const [due, dismiss] = useFirstTime(`zemb.arcade.gameIntro.v1.${guide.game}`);
  useEffect(() => onHold?.(due !== false), [due, onHold]);
  if (!due) return null;
  return (
    <CenteredCard label={pick(guide.title)} dim={0.68} onClose={dismiss} style={{ maxHeight: 0.82 * height }}>
      <ScrollView tabIndex={0} contentContainerStyle={styles.body}>
        <GuideBody guide={guide} on="sheet" />
      </ScrollView>
      {/* On a small phone the text ends below the card's edge, and a match may be running. */}
      <View style={styles.footer}>
        <Slanted label={copy("Got it, let's play", 'تمام، يلا نلعب')} icon="play" onPress={dismiss} />
      </View>
    </CenteredCard>
  );
}

const styles = StyleSheet.create({
  body: { padding: 18, paddingBottom: 0, gap: 16 },
  footer: { padding: 18, paddingTop: 16 },
});
