import { useEffect, useState } from 'react';
import { sameAccount } from './account';

export interface Calls {
  /**
   * Starts a call and gives its question "am I still wanted?": true while no later call has started, the
   * account is the same and nobody dropped the calls. Ask it after every wait, before writing anything.
   */
  begin(): () => boolean;
  /** Makes every call in flight unwanted. */
  drop(): void;
}

/** Late answers lose: numbers the calls of one place, so that only the newest may write there. */
export function createCalls(): Calls {
  let newest = 0;
  return {
    begin() {
      newest += 1;
      const call = newest;
      const isSameAccount = sameAccount();
      return () => call === newest && isSameAccount();
    },
    drop() {
      newest += 1;
    },
  };
}

/** The calls of one mounted component; unmounting drops them. */
export function useCalls(): Calls {
  const [calls] = useState(createCalls);
  useEffect(() => calls.drop, [calls]);
  return calls;
}
