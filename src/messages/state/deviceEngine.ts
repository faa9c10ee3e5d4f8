// The engine on this device. It is fetched, with its cryptography, when messages are first opened.
import { stopIfAborted } from '@/core/abort';
import { accountCode } from '@/core/account';
import { request } from '@/core/api';
import { fromBase64 } from '@/core/bytes';
import { uploadSealed } from '@/core/uploads';
import { send } from '@/platform/network/http';
import { dataUrl } from '@/platform/storage/dataUrl';
import { files } from '@/platform/storage/files';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { deviceName } from '@/platform/system/deviceName';
import { sha256 } from '@/platform/system/digest';
import { randomUuid } from '@/platform/system/random';
import { provideSecureRandom } from '@/platform/system/secureRandom';
import { ZembNative } from '@/platform/zembNative';
import { createEngine, type Engine } from '../engine/engine';
import { KEYRING, openOnDevice, readKeyring, sealForDevice } from '../engine/keyring';

export interface Opening {
  userId: string;
  origin: string;
  /** Where decrypted files lie. */
  folder: string;
  /** After this the engine reaches neither the server, where somebody else may be signed in, nor the folder. */
  closed: AbortSignal;
}

const secretName = (userId: string, name: string) => `zemb.messages.${name}.${accountCode(userId)}`;

/** What waits to be sent is sealed under the device's own secret, which exists once messages have been opened here. */
async function deviceSecretOf(userId: string): Promise<Uint8Array> {
  provideSecureRandom();
  const keyring = readKeyring(await getItem(secretName(userId, KEYRING)));
  if (!keyring) throw new Error('Could not open encrypted messages.');
  return fromBase64(keyring.deviceSecret);
}

export const seal = async (userId: string, content: Uint8Array): Promise<Uint8Array> =>
  sealForDevice(await deviceSecretOf(userId), content);

export const open = async (userId: string, sealed: Uint8Array): Promise<Uint8Array> =>
  openOnDevice(await deviceSecretOf(userId), sealed);

export function openEngine({ userId, origin, folder, closed }: Opening): Promise<Engine> {
  provideSecureRandom();
  const arriving = new Map<string, Promise<void>>();

  async function write(uri: string, content: Uint8Array) {
    stopIfAborted(closed);
    await files.write(uri, content);
  }

  return createEngine({
    userId,
    deviceLabel: deviceName(),
    call: (path, call) => request(path, { ...call, signal: closed }),
    digest: sha256,
    readSecret: (name) => getItem(secretName(userId, name)),
    writeSecret: (name, value) => setItem(secretName(userId, name), value),
    readFile: files.readBytes,
    compressPhoto: ZembNative.compressPhoto,

    async upload(path, content) {
      const uri = folder + randomUuid();
      try {
        await write(uri, content);
        return await uploadSealed(path, uri, closed);
      } finally {
        files.remove(uri);
      }
    },

    async download(path) {
      const answer = await send(origin + path, { signal: closed });
      if (answer.status !== 200) throw new Error('This file is no longer available.');
      // The phone hands out the bytes of an answer in no other way.
      return fromBase64((await dataUrl(await answer.blob())).split(',')[1]);
    },

    async keepFile(name, content) {
      const uri = folder + name;
      if (!arriving.has(uri) && !files.exists(uri)) {
        const writing = content().then((bytes) => write(uri, bytes));
        arriving.set(
          uri,
          writing.finally(() => arriving.delete(uri)),
        );
      }
      await arriving.get(uri);
      return files.shown(uri);
    },
  });
}
