import { useEffect } from 'react';

/** While `asks`, the browser asks in its own words before the page is reloaded or closed. */
export function useReloadQuestion(asks: boolean): void {
  useEffect(() => {
    if (!asks) return;
    const ask = (event: Event) => event.preventDefault();
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, [asks]);
}
