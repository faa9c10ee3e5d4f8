import { useState } from 'react';
import { toggled } from '@/core/toggled';

/** The conversations that are being chosen to go together; `ids` is null while nothing is. */
export function useSelection() {
  const [ids, setIds] = useState<string[] | null>(null);
  return {
    ids,
    add: (id: string) => setIds((held) => [...new Set([...(held ?? []), id])]),
    toggle: (id: string) => setIds((held) => held && toggled(held, id)),
    drop: (id: string) => setIds((held) => held?.filter((each) => each !== id) ?? null),
    end: () => setIds(null),
  };
}
