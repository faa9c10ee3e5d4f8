import { concatBytes } from '@noble/hashes/utils.js';
import { base64, fromBase64 } from '@/core/bytes';
import { derive, devicePass, KEY_LENGTH, newSecret, publicKeyOf } from './keys';
import type { Identity } from './protocol';
import { openInSlices, sealInSlices } from './slices';
import type { EngineHost } from './types';

/** What one device keeps of one account, in the secure store. */
export interface StoredKeyring {
  deviceSecret: string;
  /** By the public key that each belongs to, so that the server's numbering cannot mix them up. */
  seeds: Record<string, string>;
}

export const KEYRING = 'keyring';

/** Null also for a damaged one: the device then begins anew, and the PIN brings the history back. */
export function readKeyring(text: string | null): StoredKeyring | null {
  try {
    const keyring: StoredKeyring = JSON.parse(text ?? 'null');
    const secrets = [keyring.deviceSecret, ...Object.values(keyring.seeds)];
    return secrets.every((secret) => fromBase64(secret).length === KEY_LENGTH) ? keyring : null;
  } catch {
    return null;
  }
}

/** Seals what waits on this device: each time under a key of its own, whose salt stands in front. */
export async function sealForDevice(deviceSecret: Uint8Array, content: Uint8Array): Promise<Uint8Array> {
  const salt = newSecret();
  return concatBytes(salt, await sealInSlices(derive(deviceSecret, 'waiting', salt), content));
}

export function openOnDevice(deviceSecret: Uint8Array, sealed: Uint8Array): Promise<Uint8Array> {
  const salt = sealed.subarray(0, deviceSecret.length);
  return openInSlices(derive(deviceSecret, 'waiting', salt), sealed.subarray(salt.length));
}

export type Keyring = Awaited<ReturnType<typeof openKeyring>>;

export async function openKeyring(host: EngineHost) {
  // A read that fails must end the start here: a new keyring would take the place of one that is still good.
  const read = async () => readKeyring(await host.readSecret(KEYRING));
  const found = await read();
  const stored = found ?? { deviceSecret: base64(newSecret()), seeds: {} };
  if (!found) await host.writeSecret(KEYRING, JSON.stringify(stored));
  const deviceSecret = fromBase64(stored.deviceSecret);

  /** Another tab of the browser may have added some seeds meanwhile. */
  async function reread(): Promise<void> {
    Object.assign(stored.seeds, (await read())?.seeds);
  }

  return {
    deviceSecret,
    pass: devicePass(deviceSecret),
    seedOf(identity: Identity | undefined): Uint8Array | undefined {
      const seed = identity && stored.seeds[identity.boxKey];
      return seed ? fromBase64(seed) : undefined;
    },
    reread,
    async add(seeds: Uint8Array[]): Promise<void> {
      await reread();
      for (const seed of seeds) stored.seeds[publicKeyOf(seed)] = base64(seed);
      await host.writeSecret(KEYRING, JSON.stringify(stored));
    },
  };
}
