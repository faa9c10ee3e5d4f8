import { holdsRightToLeft } from '@/design/scripts';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';

export interface PackStickerProps {
  uri: string | undefined;
  size: number;
  /** The sticker stands on the side where its author's name begins. */
  author: string;
  packId?: string | null;
  /** Of the button; a sticker without a pack is none. */
  label: string;
  onPack(packId: string): void;
}

export function PackSticker({ uri, size, author, packId, label, onPack }: PackStickerProps) {
  const box = { width: size, height: size };
  const place = { ...box, alignSelf: holdsRightToLeft(author) ? 'flex-end' : 'flex-start' } as const;
  if (!packId) return <Picture uri={uri} fit="contain" label="Sticker" style={place} />;
  return (
    <Tap role="button" label={label} onPress={() => onPack(packId)} style={place}>
      <Picture uri={uri} fit="contain" style={box} />
    </Tap>
  );
}
