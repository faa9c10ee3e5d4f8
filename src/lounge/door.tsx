import { useState } from 'react';
import { lazyDoor } from '@/core/shell/lazyDoor';
import type { GeeksLoungeModalProps } from './GeeksLoungeModal';

const Lounge = lazyDoor(() => import('./GeeksLoungeModal')).piece('GeeksLoungeModal');

/** Fetched only by those who find it, and kept from then on. */
export function GeeksLoungeModal(props: GeeksLoungeModalProps) {
  const [found, setFound] = useState(false);
  if (props.visible && !found) setFound(true);
  return found && <Lounge {...props} />;
}
