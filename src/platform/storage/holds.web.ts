import { freed as freedHere, hold as holdHere, isHeld as isHeldHere } from './holdsHere';

/** Missing where the page came over an open network: each tab then knows only its own holds. */
const locks = () => globalThis.navigator?.locks as LockManager | undefined;

/** What this tab has just given back: the browser hears of it a moment later, and would still call it held. */
const leaving = new Map<string, Promise<unknown>>();

/** Between all tabs. A tab that closes or breaks down gives back what it held. */
export const hold: typeof holdHere = async (name, mode = 'exclusive') => {
  const shared = locks();
  if (!shared) return holdHere(name, mode);
  await leaving.get(name);
  return new Promise((resolve, reject) => {
    let end = () => {};
    const release = () => {
      leaving.set(name, left);
      end();
    };
    const holding = (lock: Lock | null) => {
      if (!lock) return resolve(undefined);
      resolve(release);
      return new Promise<void>((done) => {
        end = done;
      });
    };
    const left = shared.request(name, { mode, ifAvailable: true }, holding).catch(reject);
    left.finally(() => leaving.get(name) === left && leaving.delete(name));
  });
};

export async function isHeld(name: string): Promise<boolean> {
  const shared = locks();
  if (!shared) return isHeldHere(name);
  await leaving.get(name);
  const { held = [] } = await shared.query();
  return held.some((lock) => lock.name === name);
}

/** Waits until whoever holds a name has given it back, if only by closing their tab. */
export async function freed(name: string): Promise<void> {
  const shared = locks();
  if (!shared) return freedHere(name);
  await shared.request(name, { mode: 'shared' }, () => {});
}
