import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';

export interface PackStickerProps {
  uri: string | undefined;
  size: number;
  packId?: string | null;
  /** Of the button that it is when it names its pack. */
  label: string;
  onPack(packId: string): void;
}

export function PackSticker({ uri, size, packId, label, onPack }: PackStickerProps) {
  const box = { width: size, height: size };
  if (!packId) return <Picture uri={uri} fit="contain" label="Sticker" style={box} />;
  return (
    <Tap role="button" label={label} onPress={() => onPack(packId)} style={box}>
      <Picture uri={uri} fit="contain" style={box} />
    </Tap>
  );
}
