// A send may fail after its chat was closed. What was written then waits here, in memory, until the chat opens again.
import { accountGeneration } from '@/core/account';
import { createStore } from '@/core/store';
import type { ChatMessage } from '../thread/chatMessage';

/** What a failed send gives back to the composer. */
export interface Returned {
  text: string;
  replying?: ChatMessage;
  editing?: ChatMessage;
  error: string;
}

const waiting = createStore<(Returned & { threadId: string; generation: number })[]>([]);

export const keepReturned = (threadId: string, generation: number, returned: Returned): void =>
  waiting.set((held) => [...held, { ...returned, threadId, generation }]);

/** Hands over what waits for a conversation, now and until the answer is called. */
export function collectReturned(threadId: string, take: (returned: Returned) => void): () => void {
  function collect() {
    const own = waiting.get().filter((each) => each.threadId === threadId);
    if (own.length === 0) return;
    waiting.set((held) => held.filter((each) => !own.includes(each)));
    for (const each of own) if (each.generation === accountGeneration()) take(each);
  }
  collect();
  return waiting.subscribe(collect);
}
