// The files of messages: they go up sealed, and lie opened in a folder of this device.
import { isUnsettled } from '@/core/failure';
import { wait } from '@/core/time/wait';
import type { AttachedFile } from './content';
import type { Attempt } from './deliveries';
import { openFile, sealFile } from './envelope';
import { threadPath } from './protocol';
import type { EngineHost } from './types';

const FILE_ENDINGS = new Map([
  ['image/gif', 'gif'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['audio/mp4', 'm4a'],
]);

/** By its digest: a sender may write any address, but cannot make one content pass for another. */
const localName = ({ digest, mime }: Pick<AttachedFile, 'digest' | 'mime'>) =>
  `${digest.replace(/\W/g, '')}.${FILE_ENDINGS.get(mime) ?? 'jpg'}`;

/** An open chat opens what it lacks every few seconds: it would fetch a file that the disk has no room for each time. */
const REST_MS = 60_000;

export function createAttachments(host: EngineHost) {
  /** Why a file could not be read that is gone, or not what was sealed. */
  const refusals = new WeakSet<object>();

  async function bytesOf(file: AttachedFile): Promise<Uint8Array> {
    try {
      return await openFile(await host.download(file.address), file, host.digest);
    } catch (failure) {
      if (!isUnsettled(failure)) refusals.add(Object(failure));
      throw failure;
    }
  }

  const failures = new Map<string, unknown>();

  return {
    /** Fetched and opened. */
    bytesOf,

    /** Whether a file failed for good, and not for want of a connection or of room on this device. */
    isRefusal: (failure: unknown) => refusals.has(Object(failure)),

    /** The address of the opened file on this device, which fetches it if need be. */
    async addressOf(file: AttachedFile): Promise<string> {
      const name = localName(file);
      if (failures.has(name)) throw failures.get(name);
      try {
        return await host.keepFile(name, () => bytesOf(file));
      } catch (failure) {
        if (!isUnsettled(failure)) {
          failures.set(name, failure);
          void wait(REST_MS).then(() => failures.delete(name));
        }
        throw failure;
      }
    },

    async upload(
      threadId: string,
      content: Uint8Array,
      mime: string,
      attempt?: Attempt,
    ): Promise<AttachedFile> {
      const { sealed, seal } = await sealFile(content, host.digest);
      const opened = { mime, ...seal };
      const [address] = await Promise.all([
        host.upload(`${threadPath(threadId)}/files`, sealed, attempt),
        // Its sender sees it too, and need not fetch it for that.
        host.keepFile(localName(opened), async () => content).catch(() => {}),
      ]);
      return { address, ...opened };
    },
  };
}
