import { useEffect, useState } from 'react';
import { createEvent } from '../event';

const retried = createEvent();

/** For whoever learns that the connection is back. */
export const retryPictures = retried.tell;

/** Whether this picture could not be loaded, and what to call when it fails. It is tried again by `retryPictures`. */
export function useMissing(uri: string | undefined): [isMissing: boolean, onError: () => void] {
  const [missing, setMissing] = useState<string>();
  useEffect(() => {
    if (missing) return retried.on(() => setMissing(undefined));
  }, [missing]);
  return [missing !== undefined && missing === uri, () => setMissing(uri)];
}
