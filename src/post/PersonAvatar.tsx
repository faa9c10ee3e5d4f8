import { ZuiAvatar } from '@/design/controls/Avatar';
import { Tap } from '@/platform/touch/tap';

export interface PersonAvatarProps {
  name: string;
  picture: string | undefined;
  size: number;
  ring?: string;
  /** The name, unless it is given. */
  label?: string;
  /** Without it the avatar is no button. */
  onOpen?: () => void;
}

/** An avatar that leads to its person, where it can. */
export function PersonAvatar({ name, picture, size, ring, label = name, onOpen }: PersonAvatarProps) {
  const avatar = <ZuiAvatar name={name} imageUri={picture} ring={ring} metrics={{ size }} />;
  if (!onOpen) return avatar;
  return (
    <Tap role="button" label={label} onPress={onOpen} style={{ width: size, height: size }}>
      {avatar}
    </Tap>
  );
}
