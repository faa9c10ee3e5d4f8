/*
 * Builds a backup by hand, in which a key derived from the PIN seals a secret and that secret's
 * public key seals the seed, and expects the PIN alone to lead back to the seed.
 */
import { expect, test } from 'vitest';
import { base64, fromBase64, utf8 } from '@/core/bytes';
import { openBackup, stretchPin } from './backup';
import { derive, identityOf, newSecret, onceWith, publicKeyOf, sealFor } from './keys';
import { markOf } from './knownKeys';

test('backups of older apps open, whether they name the newest keys or none', async () => {
  const pin = await stretchPin('1234');
  const [seed, secret, half] = [newSecret(), newSecret(), base64(newSecret())];
  const identity = identityOf(seed);
  const key = derive(pin.secret, 'backup', fromBase64(half));
  const parcels = [{ epoch: 0, sealed: sealFor(publicKeyOf(secret), seed) }];
  // Only the sealing of the secret differs between the two rounds; PIN, half and parcel stay the
  // same, so a failure points at the bound value.
  for (const bound of [utf8(markOf(identity)), undefined]) {
    const sealedKey = base64(onceWith(key, bound).encrypt(secret));
    expect(openBackup(pin, { half, sealedKey, parcels }, [identity])).toEqual([seed]);
  }
});
