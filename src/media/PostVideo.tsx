/*
 * Draws a play badge over a video's still and, in a separate component, plays the clip on a black
 * screen. A failed load swaps the player for a notice with a retry, and retrying mounts a new
 * player for the same clip.
 */
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSilenceBelow } from '@/core/audio/playback';
import { clock } from '@/core/time/clock';
import { Icon } from '@/design/controls/Icon';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { VideoView } from '@/platform/pictures/videoView';
import { BlackScreen, LoadFailure } from './BlackScreen';

export interface VideoClip {
  uri: string;
  /**
   * Undefined or 0 leaves the length chip out of the badge.
   */
  durationMs?: number;
}

/**
 * `clock` is given seconds: 83000 ms goes in as 83.
 */
const clipLength = (ms: number) => clock(ms / 1000);

/** Marks a photo as the still of a video. */
export function PostVideoBadge({ clip }: { clip: VideoClip }) {
  return (
    <View pointerEvents="none" style={styles.cover}>
      <View style={styles.disc}>
        <Icon name="play" size={26} color="#FFFFFF" />
      </View>
      {clip.durationMs ? (
        <View style={styles.chip}>
          <Text style={styles.length}>{clipLength(clip.durationMs)}</Text>
        </View>
      ) : null}
    </View>
  );
}

export function PostVideoPlayer({ clip, close }: { clip: VideoClip; close: () => void }) {
  useSilenceBelow();
  // While true, the `VideoView` is unmounted; that is why setting it back to false is enough to
  // load again.
  const [failed, setFailed] = useState(false);
  // Keeps its identity over redraws, so `VideoView` is not handed a new callback each time.
  const fail = useCallback(() => setFailed(true), []);
  return (
    <BlackScreen close={close} closeLabel="Close video">
      {failed ? (
        <LoadFailure of="video" retry={() => setFailed(false)} />
      ) : (
        <View style={styles.player}>
          <VideoView key={clip.uri} uri={clip.uri} onFailed={fail} />
        </View>
      )}
    </BlackScreen>
  );
}

/**
 * The disc's start padding of 3 moves the centred triangle 1.5 points towards the end.
 */
const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  disc: {
    width: 56,
    height: 56,
    borderRadius: 28,
    paddingStart: 3,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.55)',
  },
  chip: {
    position: 'absolute',
    bottom: 8,
    end: 8,
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 999,
    backgroundColor: 'rgba(0, 0, 0, 0.55)',
  },
  length: { ...font(12, 'semibold'), color: '#FFFFFF', fontVariant: ['tabular-nums'] },
  player: { flex: 1 },
});
