/*
 * Plays a voice message, with a button, a row of bars that fill as it plays, the speed and a time.
 * The state of playing comes from `usePlayback` under the message's id; this component keeps none
 * and derives progress, labels and colours from it on each draw.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlayback } from '@/core/audio/playback';
import { formatPlaybackRate, formatVoiceDuration, voiceWaveformBars } from '@/core/audio/voice';
import { Icon } from '@/design/controls/Icon';
import { fieldFor } from '@/design/legible';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { useLeastWidth } from './useLeastWidth';

/**
 * Both the number of bars and the divisor for progress, so the last bar's share stays below 1 and
 * a full progress fills them all.
 */
const BARS = 30;
/**
 * Each bar's value scales this height, but never below 4: 0.5 gives 14, while 0.1 would round to 3
 * and is raised to 4.
 */
const WAVE_HEIGHT = 28;

export interface VoicePlayerProps {
  /** The message's. */
  id: string;
  uri: string;
  /** The length, as the sender told it. */
  seconds?: number;
  own: boolean;
}

export function VoicePlayer({ id, uri, seconds, own }: VoicePlayerProps) {
  const { token, alpha } = useZuiTheme();
  const playback = usePlayback(id);
  // In a window 360 wide the bubble leaves 244, so 236 holds; at 320 it leaves 210, and that is
  // taken instead.
  const width = useLeastWidth(236);
  // The bars come from the id, not from the sound, so they can be drawn before anything is loaded.
  // Playback redraws this often, hence the memo.
  const bars = useMemo(() => voiceWaveformBars(id, BARS), [id]);
  const { playing } = playback;
  // The sender's figure wins even if it is 0, since `??` passes over only a missing one.
  const duration = seconds ?? playback.duration;
  // Without a length above 0 there is nothing to divide by, and progress stays at 0. At 15 of 60
  // seconds it is 0.25, which fills the bars 0 to 7, as 7/30 lies below it and 8/30 above. When
  // not playing, all bars are unfilled and the time shows the whole length.
  const progress = playing && duration > 0 ? playback.seconds / duration : 0;
  const rate = formatPlaybackRate(playback.rate);

  const ink = own ? 'on-accent' : 'accent';
  const unplayed = own ? 'rgba(255,255,255,0.34)' : token('border');
  const chip = own ? fieldFor(token(ink), token('accent')) : alpha(ink, 0.16);
  return (
    <View style={[styles.row, width]}>
      <Tap
        role="button"
        label={playing ? 'Pause' : 'Play voice message'}
        onPress={() => playback.toggle(id, uri)}
        style={[styles.play, { backgroundColor: token(ink) }, !playing && styles.nudged]}
      >
        <Icon name={playing ? 'pause' : 'play'} size={18} color={token(own ? 'accent' : 'on-accent')} />
      </Tap>
      <View style={styles.wave}>
        {bars.map((value, place) => (
          <Box
            key={place}
            style={[
              styles.bar,
              {
                height: Math.max(4, Math.round(WAVE_HEIGHT * value)),
                backgroundColor: place / BARS < progress ? token(ink) : unplayed,
              },
            ]}
          />
        ))}
      </View>
      <View style={styles.end}>
        {/* Each tap renames it, and the fastest speed is two quick ones away. */}
        <EveryTapCounts value>
          <Tap
            role="button"
            label={`Playback speed ${rate}`}
            margin={6}
            onPress={playback.cycleRate}
            style={[styles.chip, { backgroundColor: chip }]}
          >
            <Text size={11} weight="bold" tone={ink} style={styles.digits}>
              {rate}
            </Text>
          </Tap>
        </EveryTapCounts>
        <Text
          size={11}
          tone={own ? 'on-accent' : 'quiet'}
          style={[styles.digits, own && [styles.chip, { backgroundColor: chip }]]}
        >
          {formatVoiceDuration(playing ? playback.seconds : duration)}
        </Text>
      </View>
    </View>
  );
}

/**
 * Digits of equal width keep the time from shifting sideways as it counts.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  play: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  // A triangle looks centred only when it is not.
  nudged: { paddingLeft: 4 },
  wave: {
    flex: 1,
    height: WAVE_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  bar: { width: 2.5, borderRadius: 1.25 },
  end: { alignItems: 'center', gap: 2 },
  chip: { minWidth: 34, paddingVertical: 1, paddingHorizontal: 5, borderRadius: 10, alignItems: 'center' },
  digits: { fontVariant: ['tabular-nums'] },
});
