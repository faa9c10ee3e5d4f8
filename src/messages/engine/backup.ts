import { scryptAsync } from '@noble/hashes/scrypt.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { base64, fromBase64, utf8 } from '@/core/bytes';
import { inWesternDigits } from '@/core/digits';
import { derive, newSecret, onceWith, openWith, publicKeyOf, sealFor, vouchFor } from './keys';
import { descendsFrom, listMark, markOf } from './knownKeys';
import type { Identity, NewBackup, OpenedBackup, PinLock } from './protocol';

const COST = 14;
const HIGHEST_COST = 17;
/** The derivation takes seconds on a phone, and lets the screen draw this often. */
const SLICE_MS = 12;

export type Stretching = Pick<PinLock, 'salt' | 'cost'>;
export type StretchedPin = Stretching & { secret: Uint8Array };

/** A PIN in the digits 0 to 9, also when typed on an Arabic keyboard; nothing for what is no PIN. */
export function readPin(typed: string): string | undefined {
  const pin = inWesternDigits(typed.trim());
  return /^\d{4,6}$/.test(pin) ? pin : undefined;
}

export async function stretchPin(
  pin: string,
  { salt, cost }: Stretching = { salt: base64(randomBytes(16)), cost: COST },
): Promise<StretchedPin> {
  // The figure comes from the server, which must not be able to ask for a proof that is cheap to reverse.
  if (!(cost >= COST && cost <= HIGHEST_COST)) throw new Error('Your message backup could not be opened.');
  const options = { N: 2 ** cost, r: 8, p: 1, dkLen: 32, asyncTick: SLICE_MS };
  return { salt, cost, secret: await scryptAsync(utf8(pin), fromBase64(salt), options) };
}

export const proofOf = (pin: StretchedPin): string => base64(derive(pin.secret, 'proof'));

/** Bound to the account's keys by their mark, and so vouches for them: the server could add to the parcels. */
const lockOf = (pin: StretchedPin, half: string, mark?: string) =>
  onceWith(derive(pin.secret, 'backup', fromBase64(half)), mark === undefined ? undefined : utf8(mark));

/**
 * The backup has a key pair of its own, so that a later seed can be added to it without asking for the PIN.
 * It holds the seeds that this device does, the account's newest among them.
 */
export function makeBackup(
  pin: StretchedPin,
  identities: Identity[],
  seedOf: (identity: Identity) => Uint8Array | undefined,
): NewBackup {
  const seeds = identities.map(seedOf);
  const secret = newSecret();
  const publicKey = publicKeyOf(secret);
  const half = base64(newSecret());
  const newest = seeds.at(-1)!;
  return {
    ...vouchFor(newest, publicKey),
    salt: pin.salt,
    cost: pin.cost,
    proof: proofOf(pin),
    half,
    sealedKey: base64(lockOf(pin, half, listMark(identities)).encrypt(secret)),
    parcels: seeds.flatMap((seed, epoch) => (seed ? [{ epoch, sealed: sealFor(publicKey, seed) }] : [])),
  };
}

function unlocked(pin: StretchedPin, { half, sealedKey }: OpenedBackup, identities: Identity[]): Uint8Array {
  const lists = identities.map((_, epoch) => listMark(identities.slice(0, epoch + 1)));
  // Older backups are bound to the newest keys alone, and the first ones to none.
  for (const mark of [...lists, ...identities.map(markOf), undefined]) {
    try {
      const secret = lockOf(pin, half, mark).decrypt(fromBase64(sealedKey));
      if (mark === undefined || descendsFrom(mark, identities)) return secret;
    } catch {
      // Bound to other keys.
    }
  }
  throw new Error('Your message backup could not be opened.');
}

export function openBackup(pin: StretchedPin, backup: OpenedBackup, identities: Identity[]): Uint8Array[] {
  const secret = unlocked(pin, backup, identities);
  return backup.parcels.map(({ sealed }) => openWith(secret, sealed));
}
