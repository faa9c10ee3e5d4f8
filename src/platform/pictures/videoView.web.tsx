import { useShownFile } from './shownFile';
import type { VideoViewProps } from './videoViewTypes';

const whole = { width: '100%', height: '100%', objectFit: 'contain' } as const;

/** The buttons of headphones would start a closed one again, unseen. */
const letGo = (video: HTMLVideoElement) => () => {
  video.removeAttribute('src');
  video.load();
};

export function VideoView({ uri, onFailed }: VideoViewProps) {
  const source = useShownFile(uri);
  // biome-ignore lint/a11y/useMediaCaption: members' own clips come without captions
  return <video ref={letGo} src={source} onError={onFailed} autoPlay controls playsInline style={whole} />;
}
