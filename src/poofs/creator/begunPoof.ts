import { useEffect, useRef, useState } from 'react';
import { accountScope } from '@/core/account';
import { useLatest } from '@/core/latest';
import { sendingKey } from '@/core/outgoing/key';
import { useSession } from '@/core/session';
import { useAfter } from '@/core/time/debounce';
import { endingAll } from '@/platform/event';
import { createQueue } from '@/platform/queue';
import { onLeave } from '@/platform/system/appState';
import type { BoofAudience } from '../boof';
import { CREATOR, heldBoof, outgoingBoofs } from '../boofCalls';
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

/** So long after a change it is written down: a finger that draws makes one with every movement. */
const PAUSE = 300;

/**
 * Writes a Poof down when the app is put away, for a phone may end it then. One that lies there already, from a failed try
 * or an earlier start, follows every change: it must not wait for people who are no longer to see it.
 */
export function useKeptPoof(poof: BegunPoof) {
  const { userId } = useSession();
  const { key, photo } = poof;
  const [inTurn] = useState(createQueue);
  /** What lies on the device, be it as the picture that it became. */
  const kept = useRef<BegunPoof>(undefined);

  const keep = useLatest(() =>
    inTurn(async () => {
      const held = heldBoof(key);
      // One in the making counts as "sending" too while this tab holds it.
      const isSending = held?.state === 'sending' && !held.isUnfinished;
      if (isSending || poof === kept.current || !userId || !accountScope(userId)) return;
      const record = { key, place: CREATOR, path: '', body: {}, isUnfinished: true, draft: poof } as const;
      await outgoingBoofs.reserve(userId, { ...record, file: { uri: photo } });
      kept.current = poof;
    }).then(
      () => true,
      () => false,
    ),
  );
  useEffect(
    () => endingAll(onLeave(keep), () => void inTurn(() => outgoingBoofs.release(key))),
    [keep, inTurn, key],
  );
  useAfter(poof, heldBoof(key) ? PAUSE : null, keep);

  return {
    keep,
    /** Ends once nothing is being written down: only then can the Poof be sent or given up. */
    whenKept: () =>
      inTurn(async () => {
        kept.current = poof;
      }),
  };
}
