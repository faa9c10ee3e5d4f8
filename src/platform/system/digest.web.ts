import { sha256 as digest } from '@noble/hashes/sha2.js';

/** A browser has its own only on secure addresses, and is fast enough in script. */
export const sha256 = async (bytes: Uint8Array): Promise<Uint8Array> => digest(bytes);
