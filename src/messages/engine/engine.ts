import { joined } from '@/core/joined';
import { wait } from '@/core/time/wait';
import { createAccount } from './account';
import { createAttachments } from './attachments';
import { type Content, readContent, writeContent } from './content';
import { type Attempt, createDeliveries } from './deliveries';
import { createDirectory } from './directory';
import { openEnvelope, readEnvelope } from './envelope';
import { openKeyring } from './keyring';
import type { SentRoom } from './protocol';
import type { EngineHost, MessagePreview, OpenedMessage, PinState, Provenance } from './types';

/** A message under a key that is not known yet fetches it by itself, so a poll need not ask every time. */
const SYNC_EVERY_MS = 60_000;

/** A whole chat waits to be shown until its messages are open. */
const FILE_PATIENCE = 2000;

/** The address of a file, or its bytes as they are to be sent. */
type FileSource = string | Uint8Array;

interface StickerCatalog {
  packs: { stickers: { id: string; kind: string; url?: string; fallbackUrl: string }[] }[];
}

export type Engine = Awaited<ReturnType<typeof createEngine>>;

/** End-to-end encrypted messages for one account on one device. `start` comes before everything else. */
export async function createEngine(host: EngineHost) {
  const keyring = await openKeyring(host);
  const account = createAccount(host, keyring);
  const telling =
    <Args extends unknown[], Answer>(look: (...args: Args) => Promise<Answer>) =>
    async (...args: Args) => {
      const answer = await look(...args);
      host.onPinState?.(account.pinState());
      return answer;
    };
  const restart = telling(account.start);
  const directory = createDirectory(host, keyring, { ...account, start: restart });
  const attachments = createAttachments(host);
  const { send, replace } = createDeliveries(host, directory, open);
  let syncedAt = Date.now();

  async function open(threadId: string, ciphertext: string): Promise<Content & Provenance> {
    try {
      const envelope = readEnvelope(ciphertext, threadId);
      const wrapped = envelope.keys.find(({ userId }) => userId === host.userId);
      if (!wrapped) throw new Error('The message was not sealed for this account.');
      const key = await directory.keyWithSender(envelope, wrapped.epoch);
      const content = readContent(openEnvelope(envelope, wrapped.key, key));
      return { ...content, senderId: envelope.senderId, messageId: envelope.id };
    } catch (cause) {
      throw new Error('This message could not be opened.', { cause });
    }
  }

  const bytesOf = async (file: FileSource) => (typeof file === 'string' ? host.readFile(file) : file);

  const start = joined(() => account.start(true));

  /** A refusal can mean that another device has set a PIN, or that this was the last try. */
  const heeded = (work: Promise<void>): Promise<void> =>
    work.catch((failure) => {
      restart().catch(() => {});
      throw failure;
    });

  return {
    async start(): Promise<PinState> {
      await start();
      return account.pinState();
    },

    async pin(pin: string, create: boolean): Promise<PinState> {
      await heeded(create ? account.setPin(pin) : account.unlock(pin));
      return account.pinState();
    },

    changePin: (oldPin: string, newPin: string) => heeded(account.changePin(oldPin, newPin)),
    devices: telling(account.devices),
    // With a newcomer may go the PIN that it had set.
    removeDevice: telling(account.removeDevice),
    withNewKeys: directory.withNewKeys,

    /** The keys that are known go on opening messages: on a bad line a chat need not wait for others. */
    async sync(): Promise<void> {
      if (Math.abs(Date.now() - syncedAt) < SYNC_EVERY_MS) return;
      syncedAt = Date.now();
      restart().catch(() => {});
    },

    async openRoom(userId: string): Promise<string> {
      const call = { method: 'POST', body: { userId } satisfies SentRoom };
      return (await host.call<{ threadId: string }>('/api/mobile/messages/direct', call)).threadId;
    },

    async decrypt(
      threadId: string,
      ciphertext: string,
      withFile = true,
    ): Promise<OpenedMessage & Provenance> {
      const { file, ...opened } = await open(threadId, ciphertext);
      if (!file || !withFile) return opened;
      try {
        // A slow file goes on coming, and is there when the message is opened again.
        const mediaUri = await Promise.race([attachments.addressOf(file), wait(FILE_PATIENCE)]);
        return mediaUri ? { ...opened, mediaUri } : opened;
      } catch (failure) {
        // The rest can still be read, also where only the disk has no room for the file.
        if (!attachments.isRefusal(failure)) return opened;
        throw failure;
      }
    },

    async decryptPreview(threadId: string, ciphertext: string): Promise<MessagePreview & Provenance> {
      const { body, kind, senderId, messageId } = await open(threadId, ciphertext);
      return { body, kind, senderId, messageId };
    },

    send: (threadId: string, content: string, attempt?: Attempt) =>
      send(threadId, async () => content, attempt),

    sendPhoto: (threadId: string, photo: FileSource, mime: string, attempt?: Attempt) => {
      async function compose() {
        const smaller =
          typeof photo !== 'string' || mime === 'image/gif' ? null : await host.compressPhoto(photo);
        const file = await attachments.upload(
          threadId,
          await bytesOf(smaller ?? photo),
          smaller ? 'image/webp' : mime,
          attempt,
        );
        return writeContent({ kind: 'photo', file });
      }
      return send(threadId, compose, attempt);
    },

    sendVoice: (threadId: string, recording: FileSource, durationMs: number, attempt?: Attempt) => {
      async function compose() {
        const file = await attachments.upload(threadId, await bytesOf(recording), 'audio/mp4', attempt);
        return writeContent({ kind: 'voice', data: { duration: durationMs / 1000 }, file });
      }
      return send(threadId, compose, attempt);
    },

    sendSticker: (threadId: string, stickerId: string, stickerKind: string, attempt?: Attempt) => {
      async function compose() {
        const { packs } = await host.call<StickerCatalog>('/api/stickers/catalog', { orKept: true });
        const stickers = packs.flatMap((pack) => pack.stickers);
        const sticker = stickers.find(({ id, kind }) => id === stickerId && kind === stickerKind);
        if (!sticker) throw new Error('This sticker is no longer available.');
        return writeContent({ kind: 'sticker', stickerUrl: sticker.url ?? sticker.fallbackUrl });
      }
      return send(threadId, compose, attempt);
    },

    async editText(threadId: string, messageId: string, body: string, replyTo: string | null): Promise<void> {
      const json = writeContent({ kind: 'text', body, replyTo: replyTo ?? undefined });
      await replace(threadId, messageId, json);
    },

    forward: (threadId: string, ciphertext: string, targetThreadId: string, attempt?: Attempt) => {
      async function compose() {
        const { kind, body, data, stickerUrl, file } = await open(threadId, ciphertext);
        // A copy under a new key: the original stays with its own members, and goes when it is unsent.
        const copy =
          file &&
          (await attachments.upload(targetThreadId, await attachments.bytesOf(file), file.mime, attempt));
        return writeContent({ kind, body, data, stickerUrl, file: copy, forwarded: true });
      }
      return send(targetThreadId, compose, attempt);
    },
  };
}
