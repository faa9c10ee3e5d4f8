import sharp from 'sharp';

// Its cache holds files open, and Windows renames none that is open.
sharp.cache(false);

/** Each takes a thread of those that read all files, and up to 700 MB. */
const AT_ONCE = 2;

let running = 0;
/** By who wants them. Whoever's turn it is goes to the end, so that nobody waits for all pictures of one person. */
const waiting = new Map<string, (() => void)[]>();

/** Every work on a picture goes through here, a small one too: a few bytes can unpack to the largest. */
export async function drawInTurn<Picture>(who: string, draw: () => Promise<Picture>): Promise<Picture> {
  if (running < AT_ONCE) running++;
  else await new Promise<void>((start) => waiting.set(who, [...(waiting.get(who) ?? []), start]));
  try {
    return await draw();
  } finally {
    const [next] = waiting;
    if (next) {
      const [asker, [start, ...later]] = next;
      waiting.delete(asker);
      if (later.length) waiting.set(asker, later);
      start();
    } else running--;
  }
}
