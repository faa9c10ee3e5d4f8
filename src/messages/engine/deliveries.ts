import { stopIfAborted } from '@/core/abort';
import { type Content, isQuiet, readContent } from './content';
import type { Directory } from './directory';
import { newMessageId, sealEnvelope } from './envelope';
import { withCurrentKeys } from './ownKeys';
import { type Delivered, type Delivery, threadPath } from './protocol';
import type { EngineHost } from './types';

/** For a sender who keeps a message until it has arrived: every try goes under the same id. */
export interface Attempt {
  id: string;
  /** Other words went out under the id before: if those have arrived, these are put in their place. */
  isCorrected?: boolean;
  /** Fires when its sender takes the message back: no file goes on, and what is not on its way yet does not leave. */
  signal?: AbortSignal;
}

/** Seals messages for all who are to read them, and sees to it that each arrives once. */
export function createDeliveries(
  host: EngineHost,
  directory: Directory,
  open: (threadId: string, ciphertext: string) => Promise<Content>,
) {
  function deliver(threadId: string, id: string, json: string, method: 'POST' | 'PUT'): Promise<Delivered> {
    // A message that nobody could open is not sent.
    const { kind, file, data } = readContent(json);
    return withCurrentKeys(async (anew) => {
      const { readers, ...header } = await directory.addressing(threadId, anew);
      const ciphertext = sealEnvelope({ id, ...header }, json, readers);
      const body: Delivery = {
        ciphertext,
        quiet: isQuiet(kind),
        fileAddress: file?.address,
        moves: kind === 'live_update' ? data?.target : undefined,
      };
      // A reaction has no field to go back to: whoever taps once more after a lost answer would add a second one.
      const again = kind === 'reaction' || 'late';
      const chooses = method === 'PUT' ? id : undefined;
      return host.call<Delivered>(`${threadPath(threadId)}/messages`, { method, body, again, chooses });
    });
  }

  /** What differs from a message that has arrived was corrected here since an earlier try, or edited elsewhere. */
  async function deliverOnce(threadId: string, { id, isCorrected }: Attempt, json: string): Promise<void> {
    const { held } = await deliver(threadId, id, json, 'POST');
    if (!held || !isCorrected) return;
    const [there, meant] = [await open(threadId, held), readContent(json)];
    const isSame = there.body === meant.body && there.replyTo === meant.replyTo;
    if (meant.kind === 'text' && !isSame) await deliver(threadId, id, json, 'PUT');
  }

  return {
    /** Puts other words in the place of a message that has arrived. */
    replace: (threadId: string, messageId: string, json: string) => deliver(threadId, messageId, json, 'PUT'),

    /** A send may have arrived though its answer did not; the next try under the same id is stored once. */
    async send(
      threadId: string,
      compose: () => Promise<string>,
      attempt: Attempt = { id: newMessageId() },
    ): Promise<string> {
      const json = await compose();
      stopIfAborted(attempt.signal);
      await deliverOnce(threadId, attempt, json);
      return attempt.id;
    },
  };
}
