import { useCallback, useEffect, useMemo } from 'react';
import { useLatest } from '@/core/latest';
import { useFocusEffect } from '@/core/shell/focusEffect';
import type { ArcadeRoom } from '../table/room';
import { useArcadeCopy } from '../ui';
import { type TableVoice, voiceAt } from './voiceStore';

export const VOICE_AVAILABLE = true;

/** The voice of an online table, for as long as its screen is open. Without a room it stays off. */
export function useVoice(room: ArcadeRoom | null): TableVoice {
  const copy = useLatest(useArcadeCopy().copy);
  const id = room?.id;
  const { held, follow, open, show, close, ...actions } = useMemo(() => voiceAt(id, copy), [id, copy]);
  useEffect(() => {
    if (!id) return;
    open();
    return close;
  }, [id, open, close]);
  useFocusEffect(useCallback(() => (id ? show() : undefined), [id, show]));
  useEffect(() => follow(room?.voice), [follow, room?.voice]);
  return { ...held.use(), ...actions };
}
