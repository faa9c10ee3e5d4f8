import { accountCode, accountScope } from '@/core/account';
import { isOffline, onConnection } from '@/core/connection';
import { markDone, wasDone } from '@/core/data/firstTime';
import { failureMessage } from '@/core/failure';
import { joined } from '@/core/joined';
import { ORIGIN } from '@/core/mediaUrls';
import { createStore } from '@/core/store';
import { endingAll } from '@/platform/event';
import { read } from '@/platform/zembNative/answers';
import type { PinState } from '../engine/types';
import { MessageCrypto, onPinState } from './messageCrypto';

const FIRST_START_MS = 4000;

/** The messaging state of one sign-in. */
export function createMessaging(userId: string | null, generation: number) {
  const store = createStore<{ error: string; pin?: PinState }>({ error: '' });
  const setupKey = `zemb.messages.setup.${accountCode(userId ?? '')}`;
  const isCurrent = () => userId !== null && accountScope(userId)?.generation === generation;

  function hold(pin: PinState) {
    const isNews = JSON.stringify(pin) !== JSON.stringify(store.get().pin);
    if (isNews && isCurrent()) store.set({ error: '', pin });
  }

  let isAsked = false;

  const initialize = joined(async () => {
    if (!userId || !isCurrent()) return;
    isAsked = true;
    const isKnown = store.get().pin !== undefined;
    try {
      hold(await read(MessageCrypto.configure(userId, ORIGIN)));
    } catch (failure) {
      if (!isCurrent()) return;
      // What is known already still holds.
      if (!isKnown) store.set({ error: failureMessage(failure, 'Could not open encrypted messages.') });
      throw failure;
    }
    // A write takes a phone long, and this runs at each return of the connection.
    if (!isKnown) await markDone(setupKey).catch(() => {});
  });

  /** Starts the engine unless it runs. True where the PIN opens this device; one that waits for longer says so itself. */
  async function awaitsPin(): Promise<boolean> {
    if (!store.get().pin) await initialize();
    const { needsPin = false, waits } = store.get().pin ?? {};
    return needsPin && !waits;
  }

  async function unlock(pin: string, create: boolean): Promise<void> {
    if (isCurrent()) hold(await read(MessageCrypto.pin(pin, create)));
  }

  /** Nobody can be written to before having keys, so a device that never opened messages does it by itself. */
  async function startIfNew() {
    if (!(await wasDone(setupKey))) await initialize();
  }

  /** On a bad line it may have failed, or gone by a copy of the account's keys from before they changed. */
  function startAgain() {
    if (isAsked && !isOffline()) initialize.afresh().catch(() => {});
  }

  /** For as long as the sign-in lasts, or its window; the answer ends it. */
  function open(): () => void {
    // What was just sent goes on without a window, and what was opened is there at the next start.
    const signal = userId ? accountScope(userId)?.signal : undefined;
    signal?.addEventListener('abort', () => void MessageCrypto.close().catch(() => {}));
    const stopHearing = onPinState((of, pin) => {
      if (of === userId && store.get().pin) hold(pin);
    });
    const timer = userId ? setTimeout(() => startIfNew().catch(() => {}), FIRST_START_MS) : undefined;
    return endingAll(stopHearing, onConnection(startAgain), () => clearTimeout(timer));
  }

  return { store, initialize, awaitsPin, unlock, open };
}
