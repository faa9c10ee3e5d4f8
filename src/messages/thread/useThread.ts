import { useCallback, useEffect, useRef, useState } from 'react';
import { useOffline } from '@/core/connection';
import { useLatest } from '@/core/latest';
import { useHush } from '@/core/push/useHush';
import { useSession } from '@/core/session';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { usePolling, useWhileShown } from '@/core/time/whileShown';
import { inReadersLanguage } from '@/design/readersLanguage';
import { endingAll } from '@/platform/event';
import { onLeave } from '@/platform/system/appState';
import { BLOCKED, LOCKED } from '../engine/protocol';
import { useOpenMessages } from '../state/messages';
import { THREAD_POLL_MS } from '../state/records';
import { watchThread } from '../state/threadChannel';
import { lacksFile } from './pageReader';
import { createThread } from './threadStore';
import { useScreenshotReport } from './useScreenshotReport';

/**
 * Calls `reload` when the conversation changes, also under another screen. Once the app has been left, that begins anew
 * only as the conversation is seen again: of those below each other, each would call the server at every return.
 */
export function useThreadRealtime(threadId: string, enabled: boolean, reload: () => void): void {
  const newestReload = useLatest(reload);
  const watching = useRef<() => void>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another conversation is watched anew
  useEffect(() => {
    const end = () => {
      watching.current?.();
      watching.current = undefined;
    };
    return endingAll(onLeave(end), end);
  }, [threadId, enabled]);
  useWhileShown(
    useCallback(() => {
      if (enabled) watching.current ??= watchThread(threadId, newestReload);
      return undefined;
    }, [threadId, enabled, newestReload]),
  );
}

/** One conversation, kept fresh for as long as its screen lives. */
export function useThread(threadId: string) {
  const { ready, needsPin, waits, missing, initialize, error: engineError } = useOpenMessages();
  const locked = needsPin || missing === 'here';
  const { userId } = useSession();
  const [chat] = useState(() => createThread(threadId, userId ?? ''));
  const state = chat.store.use();

  useFocusEffect(
    useCallback(() => {
      chat.focus(!needsPin);
      return chat.blur;
    }, [chat, needsPin]),
  );
  // Unlocking is another subject: it opens at once what was drawn as locked.
  usePolling(() => chat.load().then(() => chat.openAgain(lacksFile)), ready ? THREAD_POLL_MS : null, {
    subject: locked,
  });
  const offline = useOffline();
  // Token and socket would stand in the way of the first page, and wait in vain without a connection. Joining the channel
  // loads what came in between.
  useThreadRealtime(threadId, ready && !state.loading && !offline, () => chat.load());
  useHush(`/messages/${threadId}`);
  useEffect(() => {
    if (ready && !locked && !offline) void chat.openAgain();
  }, [chat, ready, locked, offline]);
  // A stranger is not to learn that the request was opened.
  useScreenshotReport(chat.path, state.thread?.isRequest === false);

  function retry() {
    chat.setError('');
    if (ready) void chat.load();
    else initialize().catch(() => {});
  }

  // The whole app says that it is offline, and the chat loads by itself once it no longer is.
  const explained = offline && state.thread !== undefined;
  // The screen already says by itself why a waiting device sends nothing, and nobody in a blocked chat.
  const said = waits ? LOCKED : state.thread?.blocked ? BLOCKED : undefined;
  const error = said && state.error === inReadersLanguage(said) ? '' : state.error;
  const notice = error || (explained ? '' : state.loadError || engineError);
  return { chat, state, locked, notice, retry };
}
