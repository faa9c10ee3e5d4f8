import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, randomBytes } from '@noble/hashes/utils.js';
import { base64, fromBase64, fromUtf8, utf8 } from '@/core/bytes';
import { newSecret, onceWith } from './keys';
import type { Envelope } from './protocol';
import { openInSlices, sealInSlices } from './slices';
import type { EngineHost } from './types';

export type Header = Pick<Envelope, 'id' | 'threadId' | 'senderId' | 'senderEpoch'>;

export interface Reader {
  userId: string;
  epoch: number;
  /** Shared by the sender and this reader. */
  pairKey: Uint8Array;
}

/** The sender names a message, so that the name is sealed with it and sending twice makes one. */
export const newMessageId = (): string => bytesToHex(randomBytes(16));

const digestOf = ({ id, threadId, senderId, senderEpoch }: Header, body: Uint8Array) =>
  sha256(concatBytes(utf8(JSON.stringify([id, threadId, senderId, senderEpoch])), body));

/**
 * Every member learns the body's key, so the key alone proves no sender. The wrap does: only sender and
 * reader can make it, and it holds for this one header and body.
 */
const wrapping = (pairKey: Uint8Array, digest: Uint8Array) =>
  xchacha20poly1305(pairKey, digest.subarray(0, 24), digest);

export function sealEnvelope(header: Header, content: string, readers: Reader[]): string {
  const key = newSecret();
  const body = onceWith(key).encrypt(utf8(content));
  const digest = digestOf(header, body);
  const keys = readers.map(({ userId, epoch, pairKey }) => ({
    userId,
    epoch,
    key: base64(wrapping(pairKey, digest).encrypt(key)),
  }));
  return JSON.stringify({ version: 1, ...header, body: base64(body), keys } satisfies Envelope);
}

/** Nothing in the answer is to be believed before `openEnvelope` has passed. */
export function readEnvelope(ciphertext: string, threadId: string): Envelope {
  const envelope: Envelope = JSON.parse(ciphertext);
  if (envelope.version !== 1) throw new Error('The message is of an unknown version.');
  if (envelope.threadId !== threadId) throw new Error('The message belongs to another conversation.');
  return envelope;
}

export function openEnvelope(envelope: Envelope, wrappedKey: string, pairKey: Uint8Array): string {
  const body = fromBase64(envelope.body);
  const key = wrapping(pairKey, digestOf(envelope, body)).decrypt(fromBase64(wrappedKey));
  return fromUtf8(onceWith(key).decrypt(body));
}

/** What a message holds to open its file. The digest keeps another member, who has the key too, from swapping it. */
export interface FileSeal {
  key: string;
  digest: string;
}

type Digest = EngineHost['digest'];

export async function sealFile(
  content: Uint8Array,
  digest: Digest,
): Promise<{ sealed: Uint8Array; seal: FileSeal }> {
  const key = newSecret();
  const sealed = await sealInSlices(key, content);
  return { sealed, seal: { key: base64(key), digest: base64(await digest(sealed)) } };
}

export async function openFile(sealed: Uint8Array, seal: FileSeal, digest: Digest): Promise<Uint8Array> {
  if (base64(await digest(sealed)) !== seal.digest) throw new Error('The file is not the one that was sent.');
  return openInSlices(fromBase64(seal.key), sealed);
}
