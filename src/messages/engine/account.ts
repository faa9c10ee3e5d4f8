// The signed-in account's own keys on this device: making them, the Message PIN, and the device list.
import { makeBackup, openBackup, proofOf, readPin, type StretchedPin, stretchPin } from './backup';
import type { Keyring } from './keyring';
import {
  fingerprint,
  identityOf,
  isVouched,
  newSecret,
  openWith,
  publicKeyOf,
  sealFor,
  vouchFor,
} from './keys';
import { areGuarded, guardKeys, noteKeys } from './knownKeys';
import {
  DEVICE_HEADER,
  type Holder,
  KEYS_CHANGED,
  KEYS_PATH,
  type NewIdentity,
  type OpenedBackup,
  type OwnKeys,
} from './protocol';
import type { EngineHost, MessageDeviceList, PinState } from './types';

/** Runs work that rests on keys read from the server, and once more when they had changed meanwhile. */
export async function withCurrentKeys<T>(work: (again: boolean) => Promise<T>): Promise<T> {
  try {
    return await work(false);
  } catch (failure) {
    if ((failure as { code?: string }).code !== KEYS_CHANGED) throw failure;
    return work(true);
  }
}

function checkedPin(typed: string): string {
  const pin = readPin(typed);
  if (!pin) throw new Error('A Message PIN has 4 to 6 digits.');
  return pin;
}

export type Account = ReturnType<typeof createAccount>;

export function createAccount(host: EngineHost, keyring: Keyring) {
  let own: OwnKeys = { identities: [], devices: [], backup: null, parcels: [], canRemoveOthersAt: null };

  const call = <T>(path: string, body?: object) =>
    host.call<T>(KEYS_PATH + path, {
      method: body ? 'POST' : 'GET',
      body,
      headers: { [DEVICE_HEADER]: keyring.pass },
    });
  const thisDevice = () => ({ publicKey: publicKeyOf(keyring.deviceSecret), label: host.deviceLabel });
  const newestSeed = () => keyring.seedOf(own.identities.at(-1));
  let replaced = false;
  const isUnlocked = () =>
    !replaced && newestSeed() !== undefined && own.devices.some(({ current }) => current);

  function unlockedSeed(): Uint8Array {
    if (!isUnlocked()) throw new Error('Enter your Message PIN to use messages on this device.');
    return newestSeed()!;
  }

  let asked = 0;
  let heard = 0;

  async function refresh(): Promise<void> {
    asked += 1;
    const turn = asked;
    const answer = await call<OwnKeys>('');
    const isTrusted = await areGuarded(host, answer.identities);
    const unopened = answer.parcels.filter(({ epoch }) => !keyring.seedOf(answer.identities[epoch]));
    if (unopened.length > 0 && isTrusted) {
      await keyring.add(unopened.map(({ sealed }) => openWith(keyring.deviceSecret, sealed)));
    }
    // An answer that was overtaken by a later one must not bring old keys or devices back.
    // Nor may an honest one vouch for the keys of another.
    if (turn > heard && answer.identities.length >= own.identities.length) {
      [own, replaced, heard] = [answer, !isTrusted, turn];
    }
    if (own.backup && isUnlocked()) await guardKeys(host, own.identities);
  }

  /** Its user has typed the PIN: the present keys are right. */
  async function acceptKeys(): Promise<void> {
    await guardKeys(host, own.identities);
    await refresh();
  }

  /** Starts a new seed. It reaches this device as it reaches the others, so a lost answer loses nothing. */
  async function renew(publicKeys: string[], earlierSeed?: Uint8Array): Promise<void> {
    const seed = newSecret();
    await call('/identities', {
      epoch: own.identities.length,
      identity: identityOf(seed, earlierSeed),
      holders: publicKeys.map((key) => ({ ...vouchFor(seed, key), sealed: sealFor(key, seed) })),
      device: thisDevice(),
    } satisfies NewIdentity);
    await refresh();
    await noteKeys(host, host.userId, own.identities);
  }

  function vouchedKeys(holders: Holder[]): string[] {
    if (!holders.every((holder) => isVouched(own.identities.at(-1)!, holder))) {
      throw new Error('One of your devices could not be verified. Remove it first.');
    }
    return holders.map(({ publicKey }) => publicKey);
  }

  /** Without a PIN nothing can bring the history here: this device begins anew and takes the others along. */
  async function startAfresh(): Promise<void> {
    await renew([...new Set([thisDevice().publicKey, ...vouchedKeys(own.devices)])]);
  }

  /** A PIN set on a new device backs up only what that one holds. */
  function missing(): PinState['missing'] {
    if (!own.backup || !isUnlocked()) return undefined;
    const { epochs } = own.backup;
    const places = own.identities.map((identity, epoch) => ({
      here: keyring.seedOf(identity) !== undefined,
      inBackup: epochs.includes(epoch),
    }));
    if (places.some(({ here, inBackup }) => !here && inBackup)) return 'here';
    if (places.some(({ here, inBackup }) => here && !inBackup)) return 'inBackup';
    const hasOthers = own.devices.some(({ current }) => !current);
    return hasOthers && places.some(({ here }) => !here) ? 'inBoth' : undefined;
  }

  async function fetchBackup(typed: string): Promise<StretchedPin> {
    const pin = checkedPin(typed);
    await refresh();
    if (!own.backup) throw new Error('This account has no Message PIN.');
    const stretched = await stretchPin(pin, own.backup);
    const proof = proofOf(stretched);
    await keyring.add(
      openBackup(stretched, await call<OpenedBackup>('/backup/open', { proof }), own.identities),
    );
    await acceptKeys();
    return stretched;
  }

  async function storeBackup(pin: StretchedPin, replaced?: StretchedPin): Promise<void> {
    const oldProof = replaced && proofOf(replaced);
    await withCurrentKeys(async () => {
      await refresh();
      unlockedSeed();
      await call('/backup', { ...makeBackup(pin, own.identities.map(keyring.seedOf)), oldProof });
    });
    await refresh();
  }

  const deviceList = (): MessageDeviceList => ({
    devices: own.devices.map(({ publicKey, vouch: _, ...device }) => ({
      ...device,
      id: publicKey,
      // The code under "This device" is worth comparing only if it does not come from the server.
      fingerprint: fingerprint(device.current ? thisDevice().publicKey : publicKey),
    })),
    canRemoveOthersAt: own.canRemoveOthersAt ?? undefined,
  });

  /** Where the backup is gone, this also accepts keys that were replaced, and opens a device that had no other way in. */
  async function setPin(typed: string): Promise<void> {
    const pin = checkedPin(typed);
    if (replaced && !own.backup) await acceptKeys();
    if (!own.backup && !isUnlocked()) await startAfresh();
    await storeBackup(await stretchPin(pin));
  }

  return {
    refresh,
    identities: () => own.identities,
    isUnlocked,
    unlockedSeed,

    pinState: (): PinState => ({
      pinProtected: own.backup !== null,
      needsPin: replaced || (own.backup !== null && !isUnlocked()),
      needsSetup: !replaced && own.backup === null,
      replaced: replaced || undefined,
      missing: missing(),
    }),

    start: () =>
      withCurrentKeys(async () => {
        await refresh();
        if (!isUnlocked() && !replaced && !own.backup) await startAfresh();
      }),

    setPin,

    /** Brings device and backup together: each gets what only the other has. */
    async unlock(typed: string): Promise<void> {
      const wasUnlocked = isUnlocked();
      if (replaced && !own.backup) return setPin(typed);
      const pin = await fetchBackup(typed);
      const seed = newestSeed();
      if (!seed) throw new Error('Your message backup could not be opened.');
      const device = thisDevice();
      await call('/devices', { ...device, ...vouchFor(seed, device.publicKey) });
      await refresh();
      await noteKeys(host, host.userId, own.identities);
      if (missing() !== 'inBackup') return;
      await storeBackup(pin, pin).catch((failure) => {
        // Who came to open this device has done so; the rest is asked for again.
        if (wasUnlocked) throw failure;
      });
    },

    async changePin(oldPin: string, newPin: string): Promise<void> {
      const pin = checkedPin(newPin);
      const replaced = await fetchBackup(oldPin);
      await storeBackup(await stretchPin(pin), replaced);
    },

    async devices(): Promise<MessageDeviceList> {
      await refresh();
      return deviceList();
    },

    removeDevice: (id: string): Promise<MessageDeviceList> =>
      withCurrentKeys(async () => {
        await refresh();
        const seed = unlockedSeed();
        const staying: Holder[] = own.devices.filter(({ publicKey }) => publicKey !== id);
        if (staying.length < own.devices.length) {
          await renew(vouchedKeys(own.backup ? [...staying, own.backup] : staying), seed);
        }
        return deviceList();
      }),
  };
}
