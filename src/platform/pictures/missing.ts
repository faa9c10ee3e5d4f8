import { useEffect, useState } from 'react';

/** Those whose picture failed. */
const waiting = new Set<() => void>();

/** For whoever learns that the connection is back. */
export function retryPictures(): void {
  for (const retry of waiting) retry();
}

/** Whether this picture could not be loaded, and what to call when it fails. It is tried again by `retryPictures`. */
export function useMissing(uri: string | undefined): [isMissing: boolean, onError: () => void] {
  const [missing, setMissing] = useState<string>();
  useEffect(() => {
    if (!missing) return;
    const retry = () => setMissing(undefined);
    waiting.add(retry);
    return () => void waiting.delete(retry);
  }, [missing]);
  return [missing !== undefined && missing === uri, () => setMissing(uri)];
}
