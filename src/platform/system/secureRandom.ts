import { getRandomValues } from 'expo-crypto';

/** Libraries look for the system's random bytes in the global `crypto`, which the phone's script engine lacks. */
export function provideSecureRandom(): void {
  const world = globalThis as { crypto?: { getRandomValues?: unknown } };
  world.crypto ??= {};
  world.crypto.getRandomValues ??= getRandomValues;
}
