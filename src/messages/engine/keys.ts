import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, randomBytes } from '@noble/hashes/utils.js';
import { base64, fromBase64, utf8 } from '@/core/bytes';
import type { Holder, Identity } from './protocol';

export const KEY_LENGTH = 32;
export const NO_NONCE = new Uint8Array(24);

export const newSecret = (): Uint8Array => randomBytes(KEY_LENGTH);

/** One secret serves several purposes only through keys derived for each. */
export const derive = (secret: Uint8Array, purpose: string, salt?: Uint8Array): Uint8Array =>
  hkdf(sha256, secret, salt, utf8(`zemb/1/${purpose}`), KEY_LENGTH);

/** A cipher for a key that seals one thing in its life, and so needs no nonce. */
export const onceWith = (key: Uint8Array, bound?: Uint8Array) => xchacha20poly1305(key, NO_NONCE, bound);

/** The X25519 key of a secret: an account's seed, a device's secret or the backup's. */
export const publicKeyOf = (secret: Uint8Array): string => base64(x25519.getPublicKey(derive(secret, 'box')));

const agree = (secret: Uint8Array, publicKey: string) =>
  x25519.getSharedSecret(derive(secret, 'box'), fromBase64(publicKey));

/** The key that two accounts share. Slow on a phone: keep it. */
export const pairKey = (seed: Uint8Array, theirBoxKey: string): Uint8Array =>
  derive(agree(seed, theirBoxKey), 'pair');

/** Seals for the owner of a public key, under a key pair that is made for this and thrown away. */
export function sealFor(publicKey: string, content: Uint8Array): string {
  const passing = newSecret();
  const passingKey = fromBase64(publicKeyOf(passing));
  const key = derive(agree(passing, publicKey), 'parcel', passingKey);
  return base64(concatBytes(passingKey, onceWith(key).encrypt(content)));
}

export function openWith(secret: Uint8Array, sealed: string): Uint8Array {
  const bytes = fromBase64(sealed);
  const passingKey = bytes.subarray(0, KEY_LENGTH);
  const key = derive(agree(secret, base64(passingKey)), 'parcel', passingKey);
  return onceWith(key).decrypt(bytes.subarray(KEY_LENGTH));
}

const sign = (seed: Uint8Array, statement: string) =>
  base64(ed25519.sign(utf8(statement), derive(seed, 'sign')));

function signed({ signKey }: Identity, statement: string, signature: string): boolean {
  try {
    return ed25519.verify(fromBase64(signature), utf8(statement), fromBase64(signKey));
  } catch {
    return false;
  }
}

const succession = ({ boxKey, signKey }: Identity) => `zemb/1/successor ${boxKey} ${signKey}`;
const holding = (publicKey: string) => `zemb/1/holder ${publicKey}`;

export function identityOf(seed: Uint8Array, earlierSeed?: Uint8Array): Identity {
  const signKey = base64(ed25519.getPublicKey(derive(seed, 'sign')));
  const identity: Identity = { boxKey: publicKeyOf(seed), signKey, signature: null };
  return earlierSeed ? { ...identity, signature: sign(earlierSeed, succession(identity)) } : identity;
}

export const succeeds = (earlier: Identity, next: Identity): boolean =>
  next.signature !== null && signed(earlier, succession(next), next.signature);

export const vouchFor = (seed: Uint8Array, publicKey: string): Holder => ({
  publicKey,
  vouch: sign(seed, holding(publicKey)),
});

export const isVouched = (identity: Identity, { publicKey, vouch }: Holder): boolean =>
  signed(identity, holding(publicKey), vouch);

export const devicePass = (deviceSecret: Uint8Array): string => base64(derive(deviceSecret, 'pass'));

/** A device's code for people to compare: eight groups of four. */
export function fingerprint(publicKey: string): string {
  const digits = bytesToHex(sha256(fromBase64(publicKey)).subarray(0, 16)).toUpperCase();
  return digits.replace(/(.{4})(?!$)/g, '$1 ');
}
