import { createContext, useEffect } from 'react';

/** Whether the view around is one that a picture may be taken of. */
export const InCapturable = createContext(false);

const PATIENCE = 10_000;

/** The pictures in such views that are on their way. */
const coming = new Set<object>();

export function useComing(isComing: boolean): void {
  useEffect(() => {
    if (!isComing) return;
    const picture = {};
    coming.add(picture);
    return () => void coming.delete(picture);
  }, [isComing]);
}

/** Ends once all of them are there, or have failed to come. */
export async function allThere(): Promise<void> {
  const end = Date.now() + PATIENCE;
  while (coming.size > 0 && Date.now() < end) await new Promise<void>((next) => setTimeout(next, 50));
}
