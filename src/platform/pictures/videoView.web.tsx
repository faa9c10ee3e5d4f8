import { useShownFile } from './shownFile';

const whole = { width: '100%', height: '100%', objectFit: 'contain' } as const;

export function VideoView({ uri }: { uri: string }) {
  // biome-ignore lint/a11y/useMediaCaption: members' own clips come without captions
  return <video src={useShownFile(uri)} autoPlay controls playsInline style={whole} />;
}
