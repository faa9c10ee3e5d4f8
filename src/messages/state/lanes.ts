/** Makes a function that runs so many works at once. Of those that wait the latest comes first: it is what is looked at. */
export function createLanes(count: number) {
  const waiting: (() => void)[] = [];
  let free = count;
  return async <Answer>(work: () => Promise<Answer>): Promise<Answer> => {
    if (free > 0) free -= 1;
    else await new Promise<void>((begin) => waiting.push(begin));
    try {
      return await work();
    } finally {
      const next = waiting.pop();
      if (next) next();
      else free += 1;
    }
  };
}
