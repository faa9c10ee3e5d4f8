import { accountScope } from '@/core/account';
import { endingAll } from '@/platform/event';
import { createQueue } from '@/platform/queue';
import { onPutAway } from '@/platform/system/appState';
import { newKey, outgoingMessages, type Unaddressed } from '../state/outgoingMessages';
import type { ChatSender } from './chatSender';

/**
 * Half a message lies on the device while its writer is in another app, for the system may end this one meanwhile, and once
 * they have left the chat: then it waits there as one that was not sent. The answer is for the end of the screen.
 */
export function keepWordsWhileAway(
  { hold }: Pick<ChatSender, 'hold'>,
  userId: string,
  halfWritten: () => Unaddressed | undefined,
): () => void {
  const inTurn = createQueue();
  let kept: string | undefined;

  async function keep() {
    const words = halfWritten();
    // Nothing stays of somebody who signs out.
    if (!words || !accountScope(userId)) return;
    kept = newKey();
    await hold(words, kept);
  }
  async function drop() {
    if (kept) outgoingMessages.drop(userId, kept);
    kept = undefined;
  }
  return endingAll(
    onPutAway((isAway) => void inTurn(isAway ? keep : drop)),
    () =>
      void inTurn(async () => {
        // A phone's window may also have been closed from outside, which has kept them already.
        if (!kept) await keep();
        if (!kept) return;
        await outgoingMessages.release(kept);
        // For the list, and for a chat that is open again by now.
        await outgoingMessages.at(userId);
      }).catch(() => {}),
  );
}
