import { useLayoutEffect } from 'react';

/** Names the language of all that is only spoken; each text on the screen names its own. */
export const usePageLanguage = (locale: string) =>
  useLayoutEffect(() => {
    document.documentElement.lang = locale;
  }, [locale]);
