import { createEvent } from '../event';

type Mode = 'exclusive' | 'shared';

const held = new Set<{ name: string; mode: Mode }>();
const givenBack = createEvent();

/**
 * Takes a name for as long as somebody works under it; nothing when another does, unless both take it as `shared`. The
 * answer gives it back.
 */
export async function hold(name: string, mode: Mode = 'exclusive'): Promise<(() => void) | undefined> {
  for (const other of held) {
    if (other.name === name && [mode, other.mode].includes('exclusive')) return undefined;
  }
  const own = { name, mode };
  held.add(own);
  return () => {
    held.delete(own);
    givenBack.tell();
  };
}

const isTaken = (name: string) => [...held].some((each) => each.name === name);

export const isHeld = async (name: string): Promise<boolean> => isTaken(name);

/** Waits until nobody holds a name any more. */
export async function freed(name: string): Promise<void> {
  while (isTaken(name))
    await new Promise<void>((next) => {
      const stop = givenBack.on(() => {
        stop();
        next();
      });
    });
}
