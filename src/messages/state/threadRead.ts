const listeners = new Set<(threadId: string) => void>();

/** Hears of every conversation that has just been read; the answer stops listening. */
export function onThreadRead(listener: (threadId: string) => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function announceThreadRead(threadId: string): void {
  for (const listener of [...listeners]) listener(threadId);
}
