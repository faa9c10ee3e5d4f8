import { useState } from 'react';
import { toggled } from '@/core/toggled';
import type { ArcadeRoom } from '../../table/room';
import type { TileRunView } from '../view';
import { type DraftTarget, move, type TileRunDraft } from './draft';

interface TurnDraftState {
  key: string;
  /** The earlier drafts, the newest last. */
  history: TileRunDraft[];
  draft: TileRunDraft;
  selected: string[];
}

/** The draft of this turn. It outlives polls and refusals, and starts afresh with every turn. */
export function useTurnDraft({ id, isMyTurn, state }: ArcadeRoom<TileRunView>) {
  const key = [id, state.turnCount, state.myRack.length, isMyTurn].join(':');
  const start = { table: state.tableSets, rack: state.myRack };
  const fresh: TurnDraftState = { key, history: [], draft: start, selected: [] };
  const [held, hold] = useState(fresh);
  if (held.key !== key) hold(fresh);
  const { draft, history, selected } = held.key === key && isMyTurn ? held : fresh;

  /** A drop is judged a moment after the finger has lifted, when the turn may be over. */
  const change = (to: (now: TurnDraftState) => Partial<TurnDraftState>) =>
    hold((now) => (now.key === key ? { ...now, ...to(now) } : now));

  return {
    key,
    draft,
    selected,
    changed: history.length > 0,
    move: (ids: string[], target: DraftTarget) =>
      change((now) => ({
        history: [...now.history, now.draft],
        draft: move(now.draft, ids, target),
        selected: [],
      })),
    flip: (tileId: string) => change((now) => ({ selected: toggled(now.selected, tileId) })),
    deselect: () => change(() => ({ selected: [] })),
    undo: () =>
      change((now) => ({
        history: now.history.slice(0, -1),
        draft: now.history.at(-1) ?? now.draft,
        selected: [],
      })),
    restart: (chosen: string[] = []) => change(() => ({ ...fresh, selected: chosen })),
  };
}

export type TurnDraft = ReturnType<typeof useTurnDraft>;
