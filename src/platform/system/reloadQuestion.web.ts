import { useEffect } from 'react';

/** The browser asks in its own words before the page is reloaded or closed. The answer ends that. */
function askBeforeReload(): () => void {
  // A browser asks nobody who has not touched the page yet, and complains of the attempt.
  const ask = (event: Event) => navigator.userActivation?.hasBeenActive !== false && event.preventDefault();
  globalThis.addEventListener?.('beforeunload', ask);
  return () => globalThis.removeEventListener?.('beforeunload', ask);
}

export function useReloadQuestion(asks: boolean): void {
  useEffect(() => (asks ? askBeforeReload() : undefined), [asks]);
}

/** For work that would be lost with the page. */
export const askDuring = <Answer>(work: Promise<Answer>): Promise<Answer> => work.finally(askBeforeReload());
