export { hold, isHeld } from './holdsHere';

/** Waits until another tab has given a name back. On a phone there is none. */
export const freed = (_name: string): Promise<void> => new Promise(() => {});
