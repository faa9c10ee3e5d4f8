import { useEffect } from 'react';
import { useOpenMessages } from '../state/messages';
import type { LiveLocationShare } from './share';
import { followShare } from './sharing';

export function RunningShare({ share }: { share: LiveLocationShare }) {
  // An owner who has signed in again may not have opened a chat since.
  const { ready } = useOpenMessages();
  useEffect(() => (ready ? followShare(share) : undefined), [ready, share]);
  return null;
}
