import { endingAll } from '@/platform/event';
import { createQueue } from '@/platform/queue';
import { onPutAway } from '@/platform/system/appState';
import { newKey, outgoingMessages, type Unaddressed } from '../state/outgoingMessages';
import type { ChatSender } from './chatSender';

/**
 * Half a message lies on the device while its writer is in another app, for the system may end this one meanwhile: then it
 * waits in the chat as one that was not sent. The answer is for the end of the screen.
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
    if (!words) return;
    kept = newKey();
    await hold(words, kept);
  }
  async function drop() {
    if (kept) outgoingMessages.drop(userId, kept);
    kept = undefined;
  }
  return endingAll(
    onPutAway((isAway) => void inTurn(isAway ? keep : drop)),
    // Whoever leaves the chat leaves the words. A phone's window may also have been closed from outside.
    () => void inTurn(async () => kept && outgoingMessages.release(kept)),
  );
}
