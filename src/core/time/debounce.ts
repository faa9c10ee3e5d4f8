import { useEffect, useState } from 'react';

/** The value once it has stood still for `delay` milliseconds: a search text, for one. Compared by identity. */
export function useDebounced<T>(value: T, delay: number): T {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return settled;
}
