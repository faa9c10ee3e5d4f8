import { useEffect, useRef } from 'react';
import { accountScope } from '@/core/account';
import { useLatest } from '@/core/latest';
import { sendingKey } from '@/core/outgoing/key';
import { useSession } from '@/core/session';
import { endingAll } from '@/platform/event';
import { onPutAway } from '@/platform/system/appState';
import type { BoofAudience } from '../boof';
import { CREATOR, outgoingBoofs } from '../boofCalls';
import { NO_OVERLAYS, type Overlays } from '../overlays/overlays';
import type { PoofSong } from '../songs/songLists';

/** A Poof in the making. */
export interface BegunPoof {
  /** One for every try: the first may have arrived although its answer did not. */
  key: string;
  photo: string;
  viewSeconds: number;
  look: number;
  overlays: Overlays;
  song: PoofSong | null;
  caption: string;
  audience: BoofAudience;
  picked: string[];
}

export const begunWith = (photo: string, viewSeconds: number): BegunPoof => ({
  key: sendingKey(),
  photo,
  viewSeconds,
  look: 0,
  overlays: NO_OVERLAYS,
  song: null,
  caption: '',
  audience: 'friends',
  picked: [],
});

/**
 * Writes a Poof down whenever the app is put away, for Android may end it then. What is answered ends once that is done:
 * only then can the Poof be sent or given up.
 */
export function useKeptPoof(poof: BegunPoof): () => Promise<unknown> {
  const { userId } = useSession();
  const { key, photo } = poof;
  const keeping = useRef<Promise<unknown>>(undefined);
  const keep = useLatest((isAway: boolean) => {
    // One that was sent lies there as the picture that it became.
    const isTried = outgoingBoofs.held(CREATOR).some((held) => held.key === key && held.tried);
    if (!isAway || isTried || !userId || !accountScope(userId)) return;
    const record = { key, place: CREATOR, path: '', body: {}, isUnfinished: true, draft: poof } as const;
    keeping.current = outgoingBoofs.reserve(userId, { ...record, file: { uri: photo } }).catch(() => {});
  });
  useEffect(() => endingAll(onPutAway(keep), () => void outgoingBoofs.release(key)), [keep, key]);
  return async () => keeping.current;
}
