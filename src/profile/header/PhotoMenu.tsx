import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BarMenu, type BarMenuItem } from '@/design/controls/BarMenu';
import { useProfilePhotoChange } from './useProfilePhotoChange';

interface PhotoMenuProps {
  open: boolean;
  onClose(): void;
  onStatus(): void;
  onPhotoChanged(): void;
}

/** What a tap on one's own portrait offers. */
export function PhotoMenu({ open, onClose, onStatus, onPhotoChanged }: PhotoMenuProps) {
  const { top } = useSafeAreaInsets();
  const { choose, preview } = useProfilePhotoChange(onPhotoChanged);
  const entries: BarMenuItem[] = [
    { label: 'Set status', icon: 'chatbubble', onPress: onStatus },
    { label: 'Change profile photo', icon: 'person-circle', onPress: () => choose('avatar') },
    { label: 'Change cover photo', icon: 'image', onPress: () => choose('cover') },
  ];
  return (
    <>
      <BarMenu dividers open={open} top={top + 150} groups={[entries]} onClose={onClose} />
      {preview}
    </>
  );
}
