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
import { areGuarded, guardKeys, keepDevices, keptDevices, noteKeys } from './knownKeys';
import {
  DEVICE_HEADER,
  type Holder,
  type Identity,
  KEYS_CHANGED,
  KEYS_PATH,
  LOCKED,
  type NewDevice,
  type NewIdentity,
  type OpenedBackup,
  type OwnDevice,
  type OwnKeys,
  type Parcel,
  WRONG_PIN,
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

/** Names the backup that this device has sent last, until the server has answered. */
const UNANSWERED = 'unansweredBackup';

export type Account = ReturnType<typeof createAccount>;

export function createAccount(host: EngineHost, keyring: Keyring) {
  let own: OwnKeys = {
    identities: [],
    devices: [],
    backup: null,
    parcels: [],
    mayBegin: false,
    canRemoveOthersAt: null,
  };

  const call = <T>(path: string, body?: object) =>
    host.call<T>(KEYS_PATH + path, {
      method: body ? 'POST' : 'GET',
      body,
      headers: { [DEVICE_HEADER]: keyring.pass },
    });
  const thisDevice = () => ({ publicKey: publicKeyOf(keyring.deviceSecret), label: host.deviceLabel });
  const newestSeed = () => keyring.seedOf(own.identities.at(-1));
  let replaced = false;
  const isListed = () => own.devices.some(({ current }) => current);
  const isUnlocked = () => !replaced && newestSeed() !== undefined && isListed();
  const isWaiting = () => !isUnlocked() && !replaced && own.backup === null;

  function unlockedSeed(): Uint8Array {
    if (isWaiting()) throw new Error(LOCKED);
    if (!isUnlocked()) throw new Error('Enter your Message PIN to use messages on this device.');
    return newestSeed()!;
  }

  /** Nothing where another device, which began new keys, has sealed nothing of use. */
  function opened({ sealed }: Parcel): Uint8Array[] {
    try {
      return [openWith(keyring.deviceSecret, sealed)];
    } catch {
      return [];
    }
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
      await keyring.add(unopened.flatMap(opened));
    }
    // An answer that was overtaken by a later one must not bring old keys or devices back.
    // Nor may an honest one vouch for the keys of another.
    if (turn > heard && answer.identities.length >= own.identities.length) {
      [own, replaced, heard] = [answer, !isTrusted, turn];
    }
    if (!isUnlocked()) return;
    if (own.backup) await guardKeys(host, own.identities);
    await keepDevices(host, own.devices);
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

  function vouchedKeys(holders: Holder[], by: Identity = own.identities.at(-1)!): string[] {
    if (!holders.every((holder) => isVouched(by, holder))) {
      throw new Error('One of your devices could not be verified. Remove it first.');
    }
    return holders.map(({ publicKey }) => publicKey);
  }

  /** A PIN that one of the account's own devices knows has to be typed here first: it may have come with that newcomer. */
  const goesWithoutPin = ({ trialEndsAt }: OwnDevice) =>
    isListed() && trialEndsAt !== null && (own.backup === null || own.backup.trialEndsAt !== null);

  /**
   * Takes a newcomer's keys away where it has replaced those of this device, which goes on from the last ones that it
   * held. With the newcomer goes every device that those do not know.
   */
  async function removeNewcomer(id: string): Promise<void> {
    const last = own.identities.findLast((identity) => keyring.seedOf(identity));
    if (!last) return void unlockedSeed();
    const staying = own.devices.filter(({ publicKey }) => publicKey !== id).map(({ publicKey }) => publicKey);
    const known = (await keptDevices(host)).filter(({ publicKey }) => staying.includes(publicKey));
    await renew([...new Set([thisDevice().publicKey, ...vouchedKeys(known, last)])], keyring.seedOf(last));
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
      const backup = makeBackup(pin, own.identities.map(keyring.seedOf));
      await host.writeSecret(UNANSWERED, backup.publicKey);
      await call('/backup', { ...backup, oldProof });
      await host.writeSecret(UNANSWERED, '');
    });
    await refresh();
  }

  /** Whether the PIN had been set before, by a call whose answer was lost. */
  async function isSetAlready(pin: string): Promise<boolean> {
    await refresh();
    if (!own.backup || (await host.readSecret(UNANSWERED)) !== own.backup.publicKey) return false;
    const isWrong = await fetchBackup(pin).then(
      () => false,
      (failure) => {
        if (failure.code !== WRONG_PIN) throw failure;
        return true;
      },
    );
    await host.writeSecret(UNANSWERED, '');
    if (isWrong) throw new Error('Your last try had set your new Message PIN. Use that one from now on.');
    return true;
  }

  const deviceList = (): MessageDeviceList => ({
    devices: own.devices.map((device) => {
      const { publicKey, label, current, isNew, addedAt, lastSeenAt } = device;
      return {
        id: publicKey,
        label,
        current,
        isNew,
        addedAt,
        lastSeenAt,
        // The code under "This device" is worth comparing only if it does not come from the server.
        fingerprint: fingerprint(current ? thisDevice().publicKey : publicKey),
        removable: !current && (isUnlocked() || goesWithoutPin(device)),
      };
    }),
    canRemoveOthersAt: own.canRemoveOthersAt ?? undefined,
  });

  /** Where the backup is gone, this also accepts keys that were replaced, and opens a device that had no other way in. */
  async function setPin(typed: string): Promise<void> {
    const pin = checkedPin(typed);
    if (await isSetAlready(pin)) return;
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
      needsPin: !isUnlocked(),
      needsSetup: own.backup === null && isUnlocked(),
      waits: isWaiting() || undefined,
      replaced: replaced || undefined,
      missing: missing(),
    }),

    start: () =>
      withCurrentKeys(async () => {
        await refresh();
        if (isWaiting() && own.mayBegin) await startAfresh();
      }),

    setPin,

    /** Brings device and backup together: each gets what only the other has. */
    async unlock(typed: string): Promise<void> {
      const wasUnlocked = isUnlocked();
      const pin = await fetchBackup(typed);
      const seed = newestSeed();
      if (!seed) throw new Error('Your message backup could not be opened.');
      const device = thisDevice();
      await call('/devices', {
        ...device,
        ...vouchFor(seed, device.publicKey),
        proof: proofOf(pin),
      } satisfies NewDevice);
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
      if (await isSetAlready(pin)) return;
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
        const leaving = own.devices.find(({ publicKey }) => publicKey === id);
        if (leaving && !isUnlocked() && goesWithoutPin(leaving)) await removeNewcomer(id);
        else if (leaving) {
          const seed = unlockedSeed();
          const staying: Holder[] = own.devices.filter((device) => device !== leaving);
          await renew(vouchedKeys(own.backup ? [...staying, own.backup] : staying), seed);
        }
        return deviceList();
      }),
  };
}
