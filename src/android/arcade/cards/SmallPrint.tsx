import type { ReactNode } from 'react';
import { TEXT_SIZE_DEFAULT, textScaleForPoints } from '@/design/appearanceStore';
import { TextScaleLimit } from '@/design/TextScaleLimit';

/** For what is printed on a card, a plate or a badge of a fixed size: it grows no larger than the usual text. */
export const SmallPrint = ({ children }: { children: ReactNode }) => (
  <TextScaleLimit most={textScaleForPoints(TEXT_SIZE_DEFAULT)}>{children}</TextScaleLimit>
);
