import { useEffect, useState } from 'react';
import { getItem, setItem } from '@/platform/storage/secureStore';

const DONE = '1';

/** Whether what happens once on a device, such as a tour, has been. Rejects while the store cannot be read. */
export const wasDone = async (key: string): Promise<boolean> => (await getItem(key)) === DONE;
export const markDone = (key: string): Promise<void> => setItem(key, DONE);

/**
 * Whether the guidance under a key is still due on this device (null until that is known), and the way to mark it
 * seen. When the store cannot be read it is not due: better to miss it than to meet it at every visit.
 */
export function useFirstTime(key: string): [due: boolean | null, finish: () => void] {
  const [known, setKnown] = useState<{ key: string; due: boolean }>();
  useEffect(() => {
    let wanted = true;
    wasDone(key)
      .catch(() => true)
      .then((done) => wanted && setKnown({ key, due: !done }));
    return () => {
      wanted = false;
    };
  }, [key]);

  function finish() {
    setKnown({ key, due: false });
    markDone(key).catch(() => {});
  }
  return [known?.key === key ? known.due : null, finish];
}
