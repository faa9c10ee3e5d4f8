import { createContext } from 'react';

/** Whether the view around is one that a picture may be taken of. */
export const InCapturable = createContext(false);
