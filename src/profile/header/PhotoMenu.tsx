/*
 * Shows the menu for one's own portrait: status, portrait, cover and, if the tray holds one, one's
 * own Poof. The photo entries hand over to useProfilePhotoChange, whose preview is drawn beside
 * the menu and not inside it, so it does not depend on `open`. The Poof viewer likewise hangs on
 * its own state.
 */
import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BarMenu, type BarMenuItem } from '@/design/controls/BarMenu';
import { useCopy } from '@/design/copy';
import type { BoofGroup } from '@/poofs/boof';
import { BoofViewerModal } from '@/poofs/door';
import { refreshBoofsTray, useBoofsTray } from '@/poofs/tray';
import { useProfilePhotoChange } from './useProfilePhotoChange';

interface PhotoMenuProps {
  open: boolean;
  onClose(): void;
  onStatus(): void;
}

/** What a tap on one's own portrait offers. */
export function PhotoMenu({ open, onClose, onStatus }: PhotoMenuProps) {
  const { copy } = useCopy();
  const { top } = useSafeAreaInsets();
  const { choose, preview } = useProfilePhotoChange();
  // Undefined as long as the tray has no group of one's own; the last entry is then left out, and
  // appears once a refresh brings one.
  const ownPoofs = useBoofsTray().authors.find(({ isOwn }) => isOwn);
  const [viewed, setViewed] = useState<BoofGroup | null>(null);
  // A profile that was opened by its address has no timeline beneath it to fetch them.
  useEffect(() => {
    // The effect also runs when the menu closes, so the check limits the refresh to openings.
    if (open) refreshBoofsTray();
  }, [open]);
  const entries: BarMenuItem[] = [
    { label: 'Set status', icon: 'chatbubble', onPress: onStatus },
    { label: 'Change profile photo', icon: 'person-circle', onPress: () => choose('avatar') },
    { label: 'Change cover photo', icon: 'image', onPress: () => choose('cover') },
  ];
  if (ownPoofs)
    entries.push({ label: copy('My Poof', 'بوفي'), icon: 'sparkles', onPress: () => setViewed(ownPoofs) });
  return (
    <>
      <BarMenu dividers open={open} top={top + 150} groups={[entries]} onClose={onClose} />
      {preview}
      <BoofViewerModal group={viewed} onClose={() => setViewed(null)} />
    </>
  );
}
