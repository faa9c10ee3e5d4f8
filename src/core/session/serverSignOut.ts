import { request } from '../api';
import { clearOffline } from '../data/offlineCache';
import { joined } from '../joined';
import { removeFcmPush, removePush } from '../push/registration';
import { wait } from '../time/wait';
import { within } from '../time/within';
import type { OwedSignOut } from './sessionRecords';

const REMOVALS_LIMIT = 4500;
const SIGN_OUT_LIMIT = 8000;

/** Both removals need the cookie, so the sign-out waits for them, but not for a device that never answers. */
export async function endOfRemovals(userId: string | null): Promise<void> {
  const removals = Promise.allSettled([removeFcmPush(), userId ? removePush(userId) : undefined]);
  await Promise.race([removals, wait(REMOVALS_LIMIT)]);
}

/** The server's half of a sign-out, which on this device holds at once. After a failure it stays owed. */
export function createServerSignOut(owe: (owed: OwedSignOut | null) => void) {
  const send = joined(() =>
    within(SIGN_OUT_LIMIT, (signal) =>
      request('/api/auth/sign-out', { method: 'POST', body: {}, reportAccessLost: false, signal }),
    ),
  );
  let last: Promise<unknown> | undefined;

  return {
    /** Gives the server's session an end. */
    async settle({ userId }: OwedSignOut): Promise<void> {
      last = send();
      await last;
      owe(null);
      if (userId) clearOffline(userId, true);
    },

    /** Ends once no answer can take the cookie of a new session away. */
    settled: async (): Promise<void> => void (await last?.catch(() => {})),
  };
}
