/** Something that happens now and then: `tell` calls whoever listens at that moment, and nothing is kept for later. */
export function createEvent<News extends unknown[] = []>() {
  type Listener = (...news: News) => void;
  const listeners = new Set<Listener>();
  return {
    /** The answer stops listening. */
    on(listener: Listener): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell(...news: News): void {
      for (const listener of [...listeners]) listener(...news);
    },
  };
}

/** One ending for several listeners. */
export const endingAll =
  (...endings: (() => void)[]) =>
  () => {
    for (const end of endings) end();
  };
