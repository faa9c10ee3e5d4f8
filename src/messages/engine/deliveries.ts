import { stopIfAborted } from '@/core/abort';
import { withCurrentKeys } from './account';
import { isQuiet, readContent } from './content';
import type { Directory } from './directory';
import { newMessageId, sealEnvelope } from './envelope';
import { type Delivery, threadPath } from './protocol';
import type { EngineHost } from './types';

/** For so long the same message, sent again after a failure, counts as another try of it. */
const RETRY_WINDOW_MS = 10 * 60_000;

/** For a sender who keeps a message until it has arrived: every try goes under the same id. */
export interface Attempt {
  id: string;
  signal?: AbortSignal;
  /** Of its file: the part that has gone out, from 0 to 1. */
  onProgress?(share: number): void;
}

/** Seals messages for all who are to read them, and sees to it that each arrives once. */
export function createDeliveries(host: EngineHost, directory: Directory) {
  /** By thread, the messages whose arrival is in doubt, each under what the caller asked to send. */
  const unconfirmed = new Map<string, Map<string, { id: string; at: number }>>();

  function deliver(threadId: string, id: string, json: string, method: 'POST' | 'PUT'): Promise<unknown> {
    // What nobody could open is not sent.
    const { kind, file } = readContent(json);
    return withCurrentKeys(async (again) => {
      const { readers, ...header } = await directory.addressing(threadId, again);
      const ciphertext = sealEnvelope({ id, ...header }, json, readers);
      const body: Delivery = { ciphertext, quiet: isQuiet(kind), fileAddress: file?.address };
      return host.call(`${threadPath(threadId)}/messages`, { method, body });
    });
  }

  return {
    /** Puts other words in the place of a message that has arrived. */
    replace: (threadId: string, messageId: string, json: string) => deliver(threadId, messageId, json, 'PUT'),

    /**
     * A send may have arrived though its answer did not; the next try goes under the same id, which is stored once. Who
     * names no id has it remembered here for a while, by what was sent.
     */
    async sendOnce(
      threadId: string,
      what: string,
      compose: () => Promise<string>,
      attempt?: Attempt,
    ): Promise<string> {
      if (attempt) {
        const json = await compose();
        stopIfAborted(attempt.signal);
        await deliver(threadId, attempt.id, json, 'POST');
        return attempt.id;
      }
      const earlier = unconfirmed.get(threadId)?.get(what);
      const id = earlier && Date.now() - earlier.at < RETRY_WINDOW_MS ? earlier.id : newMessageId();
      const json = await compose();
      try {
        await deliver(threadId, id, json, 'POST');
      } catch (failure) {
        const doubtful = unconfirmed.get(threadId) ?? new Map();
        unconfirmed.set(threadId, doubtful.set(what, { id, at: Date.now() }));
        throw failure;
      }
      unconfirmed.get(threadId)?.delete(what);
      return id;
    },

    /** What was in doubt has arrived: the same said again is another message. */
    confirm(threadId: string, messageId: string): void {
      const doubtful = unconfirmed.get(threadId);
      for (const [what, { id }] of doubtful ?? []) if (id === messageId) doubtful!.delete(what);
    },
  };
}
