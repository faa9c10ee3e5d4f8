import type { ReactNode } from 'react';
import { TapSubject } from '@/platform/touch/secondTap';

/**
 * Around the cards of a hand, which rest for a moment whenever they have closed up or changed places. Who takes a trick leads
 * at once: on a slow line, a second tap on the card that took it would play its neighbour.
 */
export const ClosingHand = ({ ids, children }: { ids: string[]; children: ReactNode }) => (
  <TapSubject moves value={ids.join()}>
    {children}
  </TapSubject>
);
