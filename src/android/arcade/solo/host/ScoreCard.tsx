/*
 * Shows the score of the running game and the best of its contest, and lets the player share both
 * as a picture. The two numbers come from stores to which the card itself subscribes, so the host
 * passes a store and holds no score in its state. A press on the button goes through `run`: the
 * picture is shared first, then the share is reported, and a failure ends in `fail` as a notice.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { dotted } from '@/core/dotted';
import type { Store } from '@/core/store';
import { Capturable } from '@/design/capture';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { shareCard } from '@/media/share';
import { Tap } from '@/platform/touch/tap';
import { GAME_NAMES } from '../../catalogue';
import { Card, useArcadeCopy } from '../../ui';
import { type Contest, reportShare, storedBest } from './recordsStore';

export interface ScoreCardProps {
  contest: Contest;
  shownScore: Store<number>;
  fail(notice: string): void;
}

/** Score and best, and the way to share them as a picture. */
export function ScoreCard({ contest, shownScore, fail }: ScoreCardProps) {
  const { copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { run } = useAction();
  // Points at the `Capturable` part, which leaves the share button outside the picture.
  const card = useRef<View>(null);
  const score = shownScore.use();
  const best = storedBest(contest).use();

  async function share() {
    await shareCard(card, 'zemb-arcade-score.png');
    // Comes after the await, so a share that throws is not reported. `score` is the one of the
    // render in which the button was pressed.
    reportShare(contest, score);
  }
  const onError = () => fail(copy("Couldn't share the card.", 'ما قدرنا نشارك الكرت.'));

  return (
    <View>
      <Capturable ref={card} style={[styles.picture, { backgroundColor: token('bg') }]}>
        <Text size={13} weight="bold" tone="quiet" style={styles.centered}>
          {dotted(copy('Zemb Arcade', 'أركيد زمب'), pick(GAME_NAMES[contest.game]))}
        </Text>
        <Card style={styles.figures}>
          <Figure testID="solo-score" label={copy('Score', 'النقاط')} value={score} />
          <Figure testID="solo-best" label={copy('Best', 'الأفضل')} value={best} />
        </Card>
      </Capturable>
      {/* The room is kept, or the board would jump under the finger at the first point. */}
      <View style={styles.shareRoom}>
        {score > 0 && (
          <Tap role="button" onPress={() => run(share, { onError })} style={styles.share}>
            <Text size={13} weight="bold" tone="accent">
              {copy('Share this score', 'شارك نتيجتك')}
            </Text>
          </Tap>
        )}
      </View>
    </View>
  );
}

const Figure = ({ label, value, testID }: { label: string; value: number; testID: string }) => (
  <View style={styles.figure}>
    <Text size={11} weight="bold" tone="quiet">
      {label}
    </Text>
    <Text testID={testID} size={20} weight="bold" tone="fg">
      {value}
    </Text>
  </View>
);

/**
 * `shareRoom` and `share` have the same least height, 36, and must change together: with a taller
 * button the first point would push the board down.
 */
const styles = StyleSheet.create({
  // The picture has a margin that the page does not see.
  picture: { gap: 4, padding: 16, margin: -16 },
  centered: { textAlign: 'center' },
  figures: { flexDirection: 'row', paddingVertical: 6 },
  figure: { flex: 1, alignItems: 'center' },
  shareRoom: { minHeight: 36, alignItems: 'center' },
  share: { minHeight: 36, paddingHorizontal: 16, justifyContent: 'center' },
});
