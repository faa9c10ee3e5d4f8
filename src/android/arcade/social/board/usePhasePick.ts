import { useState } from 'react';

/** A selection that belongs to one phase. It is back when its phase is, unless another was made meanwhile. */
export function usePhasePick<Value>(phase: string, initial: Value) {
  const [held, hold] = useState({ phase, value: initial });
  return [held.phase === phase ? held.value : initial, (value: Value) => hold({ phase, value })] as const;
}
