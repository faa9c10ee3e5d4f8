import { useEffect, useState } from 'react';
import { getItem, setItem } from '@/platform/storage/secureStore';

/**
 * Whether the guidance under a key is still due on this phone (null until that is known), and the way to mark it
 * seen. When the store cannot be read it is not due: better to miss it than to meet it at every visit.
 */
export function useFirstTime(key: string): [due: boolean | null, finish: () => void] {
  const [known, setKnown] = useState<{ key: string; due: boolean }>();
  useEffect(() => {
    let wanted = true;
    getItem(key)
      .then(
        (text) => text !== '1',
        () => false,
      )
      .then((due) => wanted && setKnown({ key, due }));
    return () => {
      wanted = false;
    };
  }, [key]);

  function finish() {
    setKnown({ key, due: false });
    setItem(key, '1').catch(() => {});
  }
  return [known?.key === key ? known.due : null, finish];
}

export const useArcadeWelcome = () => useFirstTime('zemb.arcade.welcome.v1');
