import { useEffect, useMemo } from 'react';
import { useLatest } from '@/core/latest';
import type { ArcadeRoom } from '../table/room';
import { useArcadeCopy } from '../ui';
import { type TableVoice, tableVoice } from './voiceStore';

export const VOICE_AVAILABLE = true;

/** The voice of an online table, for as long as its screen is open. Without a room it stays off. */
export function useVoice(room: ArcadeRoom | null): TableVoice {
  const copy = useLatest(useArcadeCopy().copy);
  const id = room?.id;
  const { held, follow, open, ...actions } = useMemo(() => tableVoice(id, copy), [id, copy]);
  useEffect(() => {
    if (id) open();
    return actions.leave;
  }, [id, open, actions.leave]);
  useEffect(() => follow(room?.voice), [follow, room?.voice]);
  return { ...held.use(), ...actions };
}
