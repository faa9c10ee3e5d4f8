let newest = 0;

/** Numbers reads in the order in which they begin: one that began before a change may not know of it. */
export function beginRead(): number {
  newest += 1;
  return newest;
}

export const newestRead = (): number => newest;
