/*
 * Draws the player line of a voice note: a play and pause button, bars and a time. The post's id
 * ties the parts together, as it selects the playback state, is passed to toggle and shapes the
 * bars. The bars come from the id and not from the sound, so they show neither loudness nor
 * progress.
 */
import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { usePlayback } from '@/core/audio/playback';
import { clock } from '@/core/time/clock';
import { font } from '@/design/fonts';
import { Glyph } from '@/design/icons/Glyph';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { Path, Svg } from '@/platform/views/svg';
import type { FeedRow } from '../feedRow';
import { G, LINE_15 } from '../geometry';
import { BAR_COUNT, BAR_ROOM, voiceBarsPath } from './voiceBars';

/** The player line of a voice note. */
export function VoiceStrip({ row: { id, voice, voiceSeconds } }: { row: FeedRow }) {
  const { alpha } = useZuiTheme();
  const playback = usePlayback(id);
  const playing = playback.playing;
  // Elapsed time is rounded down, so 7.9 shows as 7. When not playing, the strip goes back to
  // voiceSeconds; if that is undefined no time is drawn, while 0 still is.
  const seconds = playing ? Math.floor(playback.seconds) : voiceSeconds;
  // Kept between renders because the path depends on the id alone, not on the running time.
  const bars = useMemo(() => voiceBarsPath(id), [id]);
  const side = G.pillHeight;
  // Strokes stand at x 0 to 35, so a view box from -0.5 and 36 wide gives each one a slot with
  // half a unit on both sides. The drawing is stretched to the strip's width, and the non-scaling
  // stroke keeps the pen 2 thick regardless.
  return (
    <Box style={styles.strip}>
      <Tap
        role="button"
        label={playing ? 'Pause voice note' : 'Play voice note'}
        onPress={() => voice && playback.toggle(id, voice)}
        margin={12}
        style={[styles.button, { width: side, height: side, borderRadius: side / 2 }]}
      >
        <Glyph name={playing ? 'pause' : 'play'} size={12} color="#FFFFFF" />
      </Tap>
      <Box style={styles.bars}>
        <Svg
          width="100%"
          height={BAR_ROOM}
          viewBox={`-0.5 0 ${BAR_COUNT} ${BAR_ROOM}`}
          preserveAspectRatio="none"
        >
          <Path
            d={bars}
            fill="none"
            stroke={alpha('card-ink-3', 0.55)}
            strokeWidth={2}
            strokeLinecap="round"
            vectorEffect="non-scaling-stroke"
          />
        </Svg>
      </Box>
      {seconds !== undefined && (
        <Text tone="card-quiet" style={styles.time}>
          {clock(seconds)}
        </Text>
      )}
    </Box>
  );
}

/**
 * Tabular figures are equally wide, which keeps the time from jittering as it counts.
 */
const styles = StyleSheet.create({
  strip: { height: LINE_15, flexDirection: 'row', alignItems: 'center', gap: 10 },
  button: { backgroundColor: '#EF4444', alignItems: 'center', justifyContent: 'center' },
  bars: { flex: 1, height: BAR_ROOM },
  time: { ...font(10), fontVariant: ['tabular-nums'] },
});
