import { useEffect, useLayoutEffect } from 'react';
import { deleteItem, setItem } from '@/platform/storage/secureStore';
import { storedRecord } from '@/platform/storage/storedRecord';
import { isActive } from '@/platform/system/appState';
import { useSession } from '../session';
import { MINUTE } from '../time/dates';
import type { AwaitedCode } from './signInCalls';

const AWAITED = 'zemb.sign-in.awaited';
/** The server takes no older code. */
const LASTS = 10 * MINUTE;

/**
 * Asks for the same code after a restart. It is looked up in another app, behind which a small phone ends this one: its owner
 * could never sign in.
 */
export function useAwaitedCode(isAwaited: boolean, onFound: (awaited: AwaitedCode) => void): void {
  const { userId, needsTwoFactor, pendingEmail, awaitCode } = useSession();
  const isOpen = isAwaited && !userId;

  // biome-ignore lint/correctness/useExhaustiveDependencies: only what an earlier start has left is looked for
  useEffect(() => {
    const take = (awaited: (AwaitedCode & { at: number }) | null) => {
      if (!awaited || Math.abs(Date.now() - awaited.at) > LASTS) return;
      awaitCode(awaited);
      onFound(awaited);
    };
    storedRecord<AwaitedCode & { at: number }>(AWAITED).then(take, () => {});
  }, []);

  // With the field itself, for its owner may leave at once.
  useLayoutEffect(() => {
    if (!isOpen) return;
    setItem(AWAITED, JSON.stringify({ needsTwoFactor, pendingEmail, at: Date.now() })).catch(() => {});
    return () => {
      // The system may close only the window behind the other app.
      if (isActive()) deleteItem(AWAITED).catch(() => {});
    };
  }, [isOpen, needsTwoFactor, pendingEmail]);
}
