import { stopIfAborted } from '@/core/abort';
import { withCurrentKeys } from './account';
import { type Content, isQuiet, readContent } from './content';
import type { Directory } from './directory';
import { newMessageId, sealEnvelope } from './envelope';
import { type Delivered, type Delivery, threadPath } from './protocol';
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
export function createDeliveries(
  host: EngineHost,
  directory: Directory,
  open: (threadId: string, ciphertext: string) => Promise<Content>,
) {
  /** By thread, the messages whose arrival is in doubt, each under what the caller asked to send. */
  const unconfirmed = new Map<string, Map<string, { id: string; at: number }>>();

  function deliver(threadId: string, id: string, json: string, method: 'POST' | 'PUT'): Promise<Delivered> {
    // What nobody could open is not sent.
    const { kind, file } = readContent(json);
    return withCurrentKeys(async (again) => {
      const { readers, ...header } = await directory.addressing(threadId, again);
      const ciphertext = sealEnvelope({ id, ...header }, json, readers);
      const body: Delivery = { ciphertext, quiet: isQuiet(kind), fileAddress: file?.address };
      return host.call<Delivered>(`${threadPath(threadId)}/messages`, { method, body });
    });
  }

  /** Where an earlier try has arrived, words that were corrected since go out as an edit of it. */
  async function deliverOnce(threadId: string, id: string, json: string): Promise<void> {
    const { held } = await deliver(threadId, id, json, 'POST');
    if (!held) return;
    const [there, meant] = [await open(threadId, held), readContent(json)];
    const isSame = there.body === meant.body && there.replyTo === meant.replyTo;
    if (meant.kind === 'text' && !isSame) await deliver(threadId, id, json, 'PUT');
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
        await deliverOnce(threadId, attempt.id, json);
        return attempt.id;
      }
      const earlier = unconfirmed.get(threadId)?.get(what);
      const id = earlier && Date.now() - earlier.at < RETRY_WINDOW_MS ? earlier.id : newMessageId();
      const json = await compose();
      try {
        await deliverOnce(threadId, id, json);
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
