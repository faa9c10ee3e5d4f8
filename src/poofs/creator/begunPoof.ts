import { useEffect, useRef, useState } from 'react';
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

const isSame = (one: BegunPoof, other: BegunPoof) =>
  Object.entries(one).every(([field, value]) => other[field as keyof BegunPoof] === value);

/** Writes a Poof down whenever the app is put away, for Android may end it then. */
export function useKeptPoof(poof: BegunPoof) {
  const { userId } = useSession();
  const { key, photo } = poof;
  const keeping = useRef<Promise<unknown>>(undefined);
  const [tried, setTried] = useState<BegunPoof>();
  const isChanged = !tried || !isSame(tried, poof);

  /** As it is now, but for one that was sent: it lies there as the picture that it became. */
  const keep = useLatest(async () => {
    // One in the making counts as "sending" too while this tab holds it.
    const isSending = outgoingBoofs
      .held(CREATOR)
      .some((held) => held.key === key && held.state === 'sending' && !held.isUnfinished);
    if (isChanged && !isSending && userId && accountScope(userId)) {
      const record = { key, place: CREATOR, path: '', body: {}, isUnfinished: true, draft: poof } as const;
      keeping.current = outgoingBoofs.reserve(userId, { ...record, file: { uri: photo } }).catch(() => {});
    }
    await keeping.current;
  });
  useEffect(
    () =>
      endingAll(
        onPutAway((isAway) => void (isAway && keep())),
        () => void outgoingBoofs.release(key),
      ),
    [keep, key],
  );
  // After a failed try the picture must not wait for people who are no longer to see it.
  useEffect(() => {
    if (tried && isChanged) void keep();
  }, [tried, isChanged, keep]);

  return {
    keep,
    /** Ends once nothing is being written down: only then can the Poof be sent or given up. */
    async whenKept() {
      await keeping.current;
      setTried(poof);
    },
  };
}
