import { createContext } from 'react';

/** True where nobody nearby may hear that somebody taps: with its touch sounds on, a phone clicks at each. */
export const SilentTaps = createContext(false);
