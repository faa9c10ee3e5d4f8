// The signed-in account's own keys, as the server has them and as this device holds them.
import type { Keyring } from './keyring';
import { identityOf, isVouched, newSecret, openWith, publicKeyOf, sealFor, vouchFor } from './keys';
import { areGuarded, guardKeys, guardOwnBeginning, keepDevices, noteKeys } from './knownKeys';
import {
  DEVICE_HEADER,
  type Holder,
  type Identity,
  KEYS_CHANGED,
  KEYS_PATH,
  LOCKED,
  type NewIdentity,
  type OwnKeys,
  type Parcel,
} from './protocol';
import type { EngineHost, ServerCall } from './types';

/** Runs work that rests on keys read from the server, and once more when they had changed meanwhile. */
export async function withCurrentKeys<T>(work: (again: boolean) => Promise<T>): Promise<T> {
  try {
    return await work(false);
  } catch (failure) {
    if ((failure as { code?: string }).code !== KEYS_CHANGED) throw failure;
    return work(true);
  }
}

export type Keys = ReturnType<typeof createOwnKeys>;

export function createOwnKeys(host: EngineHost, keyring: Keyring) {
  let own: OwnKeys = {
    identities: [],
    devices: [],
    backup: null,
    parcels: [],
    mayBegin: false,
    canRemoveOthersAt: null,
  };
  let replaced = false;

  const call = <T>(path: string, body?: object, orKept?: ServerCall['orKept']) =>
    host.call<T>(KEYS_PATH + path, {
      method: body ? 'POST' : 'GET',
      body,
      orKept,
      headers: { [DEVICE_HEADER]: keyring.pass },
    });
  const thisDevice = () => ({ publicKey: publicKeyOf(keyring.deviceSecret), label: host.deviceLabel });
  const newestSeed = () => keyring.seedOf(own.identities.at(-1));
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

  async function refresh(orKept?: ServerCall['orKept']): Promise<void> {
    asked += 1;
    const turn = asked;
    const answer = await call<OwnKeys>('', undefined, orKept);
    const isTrusted = await areGuarded(host, answer.identities);
    const unopened = answer.parcels.filter(({ epoch }) => !keyring.seedOf(answer.identities[epoch]));
    if (unopened.length > 0 && isTrusted) await keyring.add(unopened.flatMap(opened));
    // Another tab may have been given the PIN.
    else if (!keyring.seedOf(answer.identities.at(-1))) await keyring.reread();
    // An answer that was overtaken by a later one must not bring old keys or devices back.
    // Nor may an honest one vouch for the keys of another.
    if (turn > heard) [own, replaced, heard] = [answer, !isTrusted, turn];
    if (!isUnlocked()) return;
    // On a full disk the older mark stays, from which these keys follow as well.
    if (own.backup) await guardKeys(host, own.identities).catch(() => {});
    await keepDevices(host, own.devices);
  }

  /** Starts a new seed. It reaches this device as it reaches the others, so a lost answer loses nothing. */
  async function renew(publicKeys: string[], earlierSeed?: Uint8Array): Promise<void> {
    const seed = newSecret();
    const identity = identityOf(seed, earlierSeed);
    await call('/identities', {
      epoch: own.identities.length,
      identity,
      holders: [...new Set([thisDevice().publicKey, ...publicKeys])].map((key) => ({
        ...vouchFor(seed, key),
        sealed: sealFor(key, seed),
      })),
      device: thisDevice(),
    } satisfies NewIdentity);
    if (!earlierSeed) await guardOwnBeginning(host, [...own.identities, identity]);
    await refresh();
    await noteKeys(host, host.userId, own.identities);
  }

  function vouchedKeys(holders: Holder[], by: Identity = own.identities.at(-1)!): string[] {
    if (!holders.every((holder) => isVouched(by, holder))) {
      throw new Error('One of your devices could not be verified. Remove it first.');
    }
    return holders.map(({ publicKey }) => publicKey);
  }

  return {
    call,
    refresh,
    renew,
    vouchedKeys,
    thisDevice,
    newestSeed,
    unlockedSeed,
    isListed,
    isUnlocked,
    /** There is no PIN to open this device with, and it has not begun anew. */
    isWaiting,
    /** As the server has them. */
    own: () => own,
    /** Not by this device's leave: somebody without the PIN has begun the account's newest keys. */
    areReplaced: () => replaced,

    /** Its user has typed the PIN: the present keys are right. */
    async accept(): Promise<void> {
      await guardKeys(host, own.identities);
      await refresh();
    },

    /** Without a PIN nothing can bring the history here: this device begins anew and takes the others along. */
    startAfresh: () => renew(vouchedKeys(own.devices)),
  };
}
