/*
 * Draws the control in a sleep card's button place and, for very large flocks, the still pictures
 * that go below it. The control has three cases, tried in order: a plain count where nothing can
 * be sent, a notice while sending is closed, and the button that sends or takes back. Nothing is
 * stored here: whether the viewer has sent is read from the row, and a press leaves through the
 * row's actions.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { playUiSound } from '@/core/audio/sounds';
import type { FlockArt } from '@/design/art/flocks';
import { isBlackSheep } from '@/design/art/moon';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { FeedRow, RowActions } from '../feedRow';
import { MAX_ANIMATED_SHEEP } from './flockScene';
import { isResting } from './sleepWords';

interface FlockPillProps {
  row: FeedRow;
  actions: RowActions;
  tally: number;
  art: FlockArt;
}

/** What the flock counts, or the button with which a friend adds to it. */
export function FlockPill({ row, actions, tally, art }: FlockPillProps) {
  const sent = row.viewerReaction === 'sheep';
  const count = tally > 0 ? ` · ${tally}` : '';
  // People who are awake, naps, mourned rows and the viewer's own row take no new sheep, so these
  // cases end before the button is reached. With a tally of 3 they read "Got 3 sheep"; with none
  // the pill vanishes.
  if (!isResting(row) || row.isNap || row.mourned || actions.viewerId === row.authorId) {
    if (tally === 0) return null;
    // "Sheep" has one form for any number, so the tally matters for chickens alone.
    const noun = !row.chickens ? 'sheep' : tally === 1 ? 'chicken' : 'chickens';
    return (
      <Pill>
        <Image resizeMode="contain" source={art.tally} style={styles.tally} />
        <Text style={styles.pillText}>
          {'Got '}
          <Text style={styles.gold}>{`${tally}`}</Text>
          {` ${noun}`}
        </Text>
      </Pill>
    );
  }
  // The picture still tells whether the viewer's own was sent, though it can no longer be taken
  // back here.
  if (row.sheepClosed) {
    return (
      <Pill label="Come later tonight!">
        <Image resizeMode="contain" source={sent ? art.sent : art.send} style={[styles.send, styles.faint]} />
        <Text translate style={[styles.pillText, styles.closed]}>
          {count ? `Come later tonight!${count}` : 'Come later tonight!'}
        </Text>
      </Pill>
    );
  }
  const noun = row.chickens ? 'chicken' : 'sheep';
  return (
    <Tap
      role="button"
      label={sent ? `Take back your ${noun}` : `Send over a ${noun}`}
      onPress={() => {
        // The sound belongs to sending and stays silent on taking back. The call below is the same
        // in both cases, so it does not say which of the two is meant.
        if (!sent) playUiSound(art.sound, 'alerts');
        actions.react(row.id, 'sheep');
      }}
      style={[styles.pill, styles.button]}
      pressedStyle={styles.pressed}
    >
      <Image resizeMode="contain" source={sent ? art.sent : art.send} style={styles.send} />
      <Text numberOfLines={1} adjustsFontSizeToFit style={[styles.pillText, styles.fitted]}>
        {sent ? `Sent · ${tally}` : `Send over a ${noun}!${count}`}
      </Text>
    </Tap>
  );
}

const Pill = ({ label, children }: { label?: string; children: ReactNode }) => (
  <View aria-label={label} style={[styles.pill, styles.quiet]}>
    {children}
  </View>
);

interface RestOfFlockProps {
  tally: number;
  colours: readonly boolean[];
  art: FlockArt;
}

/** The sheep for whom the scene has no part stand in a field of their own. */
export function RestOfFlock({ tally, colours, art }: RestOfFlockProps) {
  // Counting goes on where the animated figures end, so that each picture looks up its own place
  // in colours. With a limit of 33, a tally of 35 gives two pictures, for places 33 and 34.
  return (
    <View style={styles.field}>
      {Array.from({ length: tally - MAX_ANIMATED_SHEEP }, (_, i) => (
        <Image
          key={i}
          source={isBlackSheep(i + MAX_ANIMATED_SHEEP, colours) ? art.black : art.white}
          style={styles.grazing}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: '100%',
    paddingHorizontal: 16,
    borderRadius: 99,
  },
  quiet: { backgroundColor: 'rgba(0,0,0,0.25)' },
  button: { backgroundColor: 'rgba(75,46,131,0.7)' },
  pressed: { opacity: 0.76 },
  pillText: { ...font(14, 'semibold'), color: '#FFFFFF' },
  fitted: { flexShrink: 1 },
  closed: { color: 'rgba(255,255,255,0.8)' },
  gold: { ...font(14, 'bold'), color: '#ffd27a' },
  tally: { width: 20, height: 20 },
  send: { width: 18, height: 23 },
  faint: { opacity: 0.75 },
  field: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 4,
    maxWidth: 288,
    marginTop: 90,
    marginBottom: 70,
  },
  grazing: { width: 27, height: 27 },
});
