import { hold as holdHere, isHeld as isHeldHere } from './holdsHere';

/** Missing where the page came over an open network: each tab then knows only its own holds. */
const locks = () => globalThis.navigator?.locks as LockManager | undefined;

/** Between all tabs. A tab that closes or breaks down gives back what it held. */
export const hold: typeof holdHere = (name, mode = 'exclusive') => {
  const shared = locks();
  if (!shared) return holdHere(name, mode);
  return new Promise((resolve, reject) => {
    const holding = (lock: Lock | null) =>
      lock ? new Promise<void>((release) => resolve(release)) : resolve(undefined);
    shared.request(name, { mode, ifAvailable: true }, holding).catch(reject);
  });
};

export async function isHeld(name: string): Promise<boolean> {
  const shared = locks();
  if (!shared) return isHeldHere(name);
  const { held = [] } = await shared.query();
  return held.some((lock) => lock.name === name);
}

/** Waits until another tab has given a name back, if only by closing. */
export async function freed(name: string): Promise<void> {
  const shared = locks();
  if (!shared) return new Promise(() => {});
  await shared.request(name, { mode: 'shared' }, () => {});
}
