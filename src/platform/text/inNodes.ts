import type { ReactNode } from 'react';

/** Only a browser changes a text on its own. */
export const inNodes = (pieces: ReactNode): ReactNode => pieces;
