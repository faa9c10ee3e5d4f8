import { VideoView as PlayerView, useVideoPlayer } from 'expo-video';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { onUnplugged } from '../audio/unplugged';

/** Plays a video at once, with the platform's own controls, until it is taken away. */
export function VideoView({ uri }: { uri: string }) {
  const player = useVideoPlayer(uri, (created) => created.play());
  useEffect(() => onUnplugged(() => player.pause()), [player]);
  return <PlayerView player={player} nativeControls contentFit="contain" style={styles.whole} />;
}

const styles = StyleSheet.create({ whole: { width: '100%', height: '100%' } });
