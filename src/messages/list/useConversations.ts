/*
 * Loads the signed-in user's conversation list and bundles what can be done to it. Pinning,
 * removing and pinging a row go through `attempt`, which reloads the list after a success;
 * deleting several and opening a conversation go through `run`, which also gives `busy`. Ids read
 * since the last answer are returned beside the list, for `listView` to show those threads without
 * unread messages until a new answer comes. A ping and an opening first wait until messages are
 * ready.
 */
import { useEffect, useMemo, useState } from 'react';
import { useAction } from '@/core/action';
import { playDmPing } from '@/core/audio/sounds';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useNews } from '@/core/news/useNews';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { useSession } from '@/core/session';
import { threadPath } from '../engine/protocol';
import { deleteConversation, KEPT_LIST } from '../state/deleteConversation';
import { useOpenMessages } from '../state/messages';
import { messagesOnTheirWay, newKey, sendMessage } from '../state/outgoingMessages';
import { threadWith } from '../state/reach';
import type { ConversationList, ThreadAction, ThreadSummary } from '../state/records';
import { sendThreadAction } from '../state/sendThreadAction';
import { onThreadRead } from '../state/threadRead';

const TICK_MS = 1200;
const NONE: readonly string[] = [];

const act = (id: string, body: ThreadAction) => sendThreadAction(threadPath(id), body);

/** The conversations that were read since an answer came, which still counts them as unread. */
function useReadSince(answer: ConversationList | null): readonly string[] {
  // The ids are stored with the answer they belong to, so a new answer makes them void without a
  // second effect to empty them.
  const [read, setRead] = useState({ answer, ids: NONE });
  useEffect(
    () =>
      onThreadRead((id) =>
        setRead((held) => {
          const ids = held.answer === answer ? held.ids : NONE;
          // Returning the same object for an id already held spares a render.
          return ids.includes(id) ? held : { answer, ids: [...ids, id] };
        }),
      ),
    [answer],
  );
  return read.answer === answer ? read.ids : NONE;
}

/** The conversation list, and all that can be done to it. */
export function useConversations() {
  const { userId } = useSession();
  const messages = useOpenMessages();
  // Without a connection it leads to the chats whose newest messages lie here.
  const list = useRemote<ConversationList>(
    '/api/mobile/messages',
    undefined,
    userId ? { userId, name: KEPT_LIST } : undefined,
  );
  useRefreshWhenShown(list.refresh);
  useNews('inbox', list.refresh);
  const readIds = useReadSince(list.data);
  const { busy, error: actionError, run, setError, fail } = useAction();
  const [pingedId, setPingedId] = useState<string | null>(null);

  const { ready, initialize } = messages;
  const { reload } = list;
  const actions = useMemo(() => {
    /** For the actions of single rows, of which any number may run at once. */
    async function attempt(fallback: string, work: () => Promise<unknown>) {
      setError(null);
      try {
        await work();
        // Skipped when `work` throws, so the list then stays as it was.
        await reload();
      } catch (failure) {
        fail(failure, { fallback });
      }
    }
    const hide = (id: string) => deleteConversation(userId, threadPath(id));
    const started = () => (ready ? undefined : initialize());

    return {
      retry() {
        setError(null);
        // The list does not wait for the messages to start, and a failed start does not stop its
        // reload.
        initialize().catch(() => {});
        return reload();
      },

      togglePin: ({ id, pinned }: ThreadSummary) =>
        attempt('Could not update pin.', () => act(id, { action: 'pin', pinned: !pinned })),

      remove: ({ id }: ThreadSummary) => attempt('Could not delete conversation.', () => hide(id)),

      /** Stops at the first failure; `onRemoved` hears of each that is gone, so that a second try does the rest. */
      removeAll: (ids: string[], onRemoved: (id: string) => void) =>
        run(
          async () => {
            try {
              // One after another: if b fails among a, b and c, `onRemoved` has heard of a, and c
              // is untouched.
              for (const id of ids) {
                await hide(id);
                onRemoved(id);
              }
            } finally {
              // Also after a failure, since some conversations may already be gone.
              await reload();
            }
          },
          { fallback: 'Could not delete conversations.' },
        ),

      sendQuickPing: ({ id, otherName, lastMessageCiphertext }: ThreadSummary) =>
        attempt('Could not send quick ping.', async () => {
          await started();
          // A checkmark that is no longer being sent but still waits here goes out again under its
          // old key, not as a second message under a new one. If its key stands in the newest
          // ciphertext it is passed over, and the ping gets a fresh key.
          const failed = messagesOnTheirWay(id).find(
            ({ key, state, draft }) =>
              state !== 'sending' && draft.kind === 'checkmark' && !lastMessageCiphertext?.includes(key),
          );
          const ping = { senderId: userId ?? '', to: otherName, kind: 'checkmark', body: '' } as const;
          const outcome = await sendMessage(id, failed?.key ?? newKey(), ping);
          // `sendMessage` can return a failure instead of throwing it. Thrown here, it reaches the
          // `catch` of `attempt`, and neither the sound nor the tick follows.
          if ('failure' in outcome) throw outcome.failure;
          playDmPing('checkmark');
          setPingedId(id);
          // Pinging a and then b within 1200 ms leaves b marked when the timer of a fires.
          setTimeout(() => setPingedId((held) => (held === id ? null : held)), TICK_MS);
        }),

      async report({ id }: ThreadSummary, report: ThreadAction) {
        // Outside `attempt`, so a failure reaches the caller, and nothing is announced or
        // reloaded.
        await act(id, report);
        if (report.action === 'report' && report.followUp !== 'none') announceAudienceChanged();
        void reload();
      },

      openWith: (userIds: string[], onOpened: (threadId: string) => void) =>
        run(
          async (wanted) => {
            await started();
            const threadId = await threadWith(userIds);
            // Asked after both waits, as the wish to open it may have passed by then.
            if (wanted()) onOpened(threadId);
          },
          { fallback: 'Could not open this conversation.', quiet: true },
        ),
    };
  }, [userId, ready, initialize, reload, run, setError, fail]);

  return { messages, list, readIds, busy, actionError, pingedId, actions };
}
