import type { ReactNode } from 'react';
import { useSession } from '@/core/session';
import { lazyDoor } from '@/core/shell/lazyDoor';
import { useShareOf } from './share';

const RunningShare = lazyDoor(() => import('./RunningShare')).piece('RunningShare');

export const KeptChats = lazyDoor(() => import('./KeptChats')).piece('KeptChats');

/** Keeps a live location going wherever in the app its owner is. */
export function LiveLocationProvider({ children }: { children: ReactNode }) {
  const share = useShareOf(useSession().userId);
  return (
    <>
      {children}
      {share && <RunningShare share={share} />}
    </>
  );
}
