import { VideoView as PlayerView, useVideoPlayer, type VideoPlayer } from 'expo-video';
import { useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { onPlayedOver, playAlone } from '../audio/alone';
import { onUnplugged } from '../audio/unplugged';
import { endingAll } from '../event';
import { isActive, onActiveChange } from '../system/appState';
import type { VideoViewProps } from './videoViewTypes';

function start(player: VideoPlayer) {
  player.audioMixingMode = 'mixWithOthers';
  player.play();
}

/** Plays a video at once, with the platform's own controls, until it is taken away. */
export function VideoView({ uri, onFailed }: VideoViewProps) {
  const player = useVideoPlayer(uri, start);
  /** Enlarged by its own controls it plays on in a window of the library's, and the app's is left. */
  const isEnlarged = useRef(false);
  useEffect(() => {
    playAlone('video', true);
    const pause = () => {
      player.pause();
      // One that still loads tells of no pause.
      playAlone('video', false);
    };
    const changes = player.addListener('playingChange', ({ isPlaying }) => {
      // The library pauses what plays as the app is left. What still loads then would sound in somebody's pocket.
      if (isPlaying && !isActive() && !isEnlarged.current) player.pause();
      // While it waits for the network nobody wants to hear a moment of music.
      else playAlone('video', isPlaying || player.status === 'loading');
    });
    return endingAll(
      () => changes.remove(),
      onUnplugged(pause),
      onPlayedOver('video', (change) => change < 0 && pause()),
      onActiveChange((active) => active || isEnlarged.current || playAlone('video', false)),
      () => playAlone('video', false),
    );
  }, [player]);
  useEffect(() => {
    let hasLoaded = false;
    const changes = player.addListener('statusChange', ({ status }) => {
      hasLoaded ||= status === 'readyToPlay';
      // One that breaks off goes on from there by the button of its controls.
      if (status === 'error' && !hasLoaded) onFailed?.();
    });
    return () => changes.remove();
  }, [player, onFailed]);
  return (
    <PlayerView
      player={player}
      nativeControls
      contentFit="contain"
      onFullscreenEnter={() => {
        isEnlarged.current = true;
        // The app may have heard first that it was left.
        playAlone('video', true);
      }}
      onFullscreenExit={() => {
        isEnlarged.current = false;
      }}
      style={styles.whole}
    />
  );
}

const styles = StyleSheet.create({ whole: { width: '100%', height: '100%' } });
