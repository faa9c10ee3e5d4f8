import { CryptoDigestAlgorithm, digest } from 'expo-crypto';

/** SHA-256 by the system: in script it would hold up the screen. */
export const sha256 = async (bytes: Uint8Array): Promise<Uint8Array> =>
  new Uint8Array(await digest(CryptoDigestAlgorithm.SHA256, bytes as Uint8Array<ArrayBuffer>));
