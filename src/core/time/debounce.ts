import { useEffect, useState } from 'react';
import { useLatest } from '../latest';

/** The value once it has stood still for `delay` milliseconds: a search text, for one. Compared by identity. */
export function useDebounced<T>(value: T, delay: number): T {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return settled;
}

/**
 * Asks once typing has paused, from an effect. The function that it gives back ends the wait, aborts the question
 * and drops its answer.
 */
export function askAfterPause<T>(
  pause: number,
  ask: (signal: AbortSignal) => Promise<T>,
  onAnswer: (answer: T) => void,
  onFailure?: (failure: unknown) => void,
): () => void {
  const asking = new AbortController();
  const { signal } = asking;
  const timer = setTimeout(() => {
    ask(signal).then(
      (answer) => signal.aborted || onAnswer(answer),
      (failure) => signal.aborted || onFailure?.(failure),
    );
  }, pause);
  return () => {
    clearTimeout(timer);
    asking.abort();
  };
}

/** Runs `work` a while after it first shows, and again that long after each change of `subject`. Null rests. */
export function useAfter(subject: unknown, delay: number | null, work: () => void): void {
  const run = useLatest(work);
  const rests = delay === null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new subject begins the wait anew
  useEffect(() => {
    if (rests) return;
    const timer = setTimeout(run, delay);
    return () => clearTimeout(timer);
  }, [subject, rests, run]);
}
