import { useShownFile } from './shownFile';
import type { VideoViewProps } from './videoViewTypes';

const whole = { width: '100%', height: '100%', objectFit: 'contain' } as const;

export function VideoView({ uri, onFailed }: VideoViewProps) {
  // biome-ignore lint/a11y/useMediaCaption: members' own clips come without captions
  return <video src={useShownFile(uri)} onError={onFailed} autoPlay controls playsInline style={whole} />;
}
