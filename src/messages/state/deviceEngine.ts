// The engine on this device. It is fetched, with its cryptography, when messages are first opened.
import { stopIfAborted } from '@/core/abort';
import { accountCode } from '@/core/account';
import { request } from '@/core/api';
import { fromBase64 } from '@/core/bytes';
import { requestKept } from '@/core/data/keptRequest';
import { ApiError, PAGE } from '@/core/failure';
import { joined } from '@/core/joined';
import { uploadSealed } from '@/core/uploads';
import { send } from '@/platform/network/http';
import { createQueue } from '@/platform/queue';
import { blobBytes } from '@/platform/storage/dataUrl';
import { files } from '@/platform/storage/files';
import { freed, hold } from '@/platform/storage/holds';
import { dropEarlier, dropScratchFile, scratchFile } from '@/platform/storage/scratch';
import { getItem, setLastingItem } from '@/platform/storage/secureStore';
import { deviceName } from '@/platform/system/deviceName';
import { sha256 } from '@/platform/system/digest';
import { provideSecureRandom } from '@/platform/system/secureRandom';
import { ZembNative } from '@/platform/zembNative';
import { createEngine, type Engine } from '../engine/engine';
import { KEYRING, openOnDevice, readKeyring, sealForDevice } from '../engine/keyring';
import type { EngineHost, PinState } from '../engine/types';
import { createLanes } from './lanes';

export interface Opening {
  userId: string;
  origin: string;
  /** Where decrypted files lie. */
  folder: string;
  onPinState(state: PinState): void;
  /**
   * After this the engine reaches neither the server, where somebody else may be signed in, nor the folder. The signal of
   * a message being sent fires with it.
   */
  closed: AbortSignal;
}

const GONE = 'This file is no longer available.';

const secretName = (userId: string, name: string) => `zemb.messages.${name}.${accountCode(userId)}`;

/** The device's own secret, which seals what waits to be sent. It exists once messages have been opened here. */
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

const openings = createQueue();

/** Two tabs at one sign-in would each make a keyring, and one of them stay in the list as a strange device. */
const inTurn = <Answer>(work: () => Promise<Answer>): Promise<Answer> =>
  openings(async () => {
    for (;;) {
      const release = await hold(KEYRING);
      if (release) return work().finally(release);
      await freed(KEYRING);
    }
  });

export function openEngine({ userId, origin, folder, closed, onPinState }: Opening): Promise<Engine> {
  provideSecureRandom();
  dropEarlier(folder);

  /** All photos of a chat at once would hold up whatever else is asked on a slow connection. */
  const inLane = createLanes(3);

  const bring = joined(async (uri: string, content: () => Promise<Uint8Array>) => {
    if (files.exists(uri)) return;
    const bytes = await content();
    stopIfAborted(closed);
    await files.write(uri, bytes);
  });

  const host: EngineHost = {
    userId,
    deviceLabel: deviceName(),
    onPinState,
    // The public keys that it has read open kept messages without a connection.
    call: (path, call) => {
      const options = { ...call, signal: closed };
      return (call?.method ?? 'GET') === 'GET' ? requestKept(userId, path, options) : request(path, options);
    },
    digest: sha256,
    readSecret: (name) => getItem(secretName(userId, name)),
    writeSecret: (name, value) => setLastingItem(secretName(userId, name), value),
    readFile: files.readBytes,
    compressPhoto: ZembNative.compressPhoto,

    async upload(path, content, attempt) {
      const uri = await scratchFile(content, 'application/octet-stream');
      try {
        return await uploadSealed(path, uri, attempt?.signal ?? closed);
      } finally {
        dropScratchFile(uri);
      }
    },

    download: (path) =>
      inLane(async () => {
        const answer = await send(origin + path, { signal: closed });
        if (answer.status !== 200) {
          const isServers = answer.headers.get('Content-Type')?.startsWith('application/json');
          throw new ApiError(GONE, answer.status, isServers ? undefined : PAGE);
        }
        return blobBytes(await answer.blob());
      }),

    async keepFile(name, content) {
      const uri = folder + name;
      await bring(uri, content);
      return files.shown(uri);
    },
  };
  return inTurn(() => createEngine(host));
}
