import { useCallback, useEffect, useState } from 'react';
import { isOffline, onConnection } from '@/core/connection';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { failureMessage, noWayThrough } from '@/core/failure';
import { postingStatus } from '@/core/posting/postingStatus';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { wait } from '@/core/time/wait';
import { inReadersLanguage } from '@/design/readersLanguage';
import type { BoofGroup, BoofReplyTarget } from './boof';
import { BoofReplyThreadSheet, BoofViewerModal } from './door';
import {
  consumePendingOpenBoof,
  findBoofGroupByBoofId,
  isThreadAsked,
  onOpenBoofRequest,
  refreshBoofsTray,
} from './tray';

const A_MOMENT = 1000;

/** What there is to see: behind the unseen Poofs stand those that are only kept for their replies. */
const toSee = (group: BoofGroup): BoofGroup =>
  group.isOwn || group.unseenCount === 0
    ? group
    : { ...group, boofs: group.boofs.slice(0, group.unseenCount) };

/** An own group from one of its Poofs on: the one that somebody has reacted to. */
const startingWith = (boofId: string, group: BoofGroup): BoofGroup => ({
  ...group,
  boofs: group.boofs.slice(group.boofs.findIndex(({ id }) => id === boofId)),
});

/**
 * For the screen that shows the tray: keeps it fresh, and opens what a ring or a notification asks for. The group is
 * held as it was opened, for the tray changes with every Poof that is seen.
 */
export function useOpenedPoofs() {
  const [group, setGroup] = useState<BoofGroup | null>(null);
  const [target, setTarget] = useState<BoofReplyTarget | null>(null);

  // A Poof may have ended while another app was in front.
  useRefreshWhenShown(refreshBoofsTray);
  // Or the app may have been opened before there was a connection.
  useEffect(() => onConnection(() => void (isOffline() || refreshBoofsTray())), []);
  useFocusEffect(
    useCallback(() => {
      let focused = true;
      async function takeRequest() {
        const refreshing = refreshBoofsTray();
        // Of the tray a thread only needs its title, and must not wait for a slow connection.
        const isFresh = await (isThreadAsked() ? Promise.race([refreshing, wait(A_MOMENT)]) : refreshing);
        // The inbox may replace this screen as it asks: the request then waits for the new one.
        const asked = focused && consumePendingOpenBoof();
        if (!asked) return;
        const { boofId, viewerId } = asked;
        const holder = findBoofGroupByBoofId(boofId);
        // An author's own sheet finds out by itself who has replied.
        const title = holder?.isOwn ? undefined : holder?.name;
        if (viewerId) setTarget({ boofId, threadViewerId: viewerId, title });
        else if (holder) setGroup(holder.isOwn ? startingWith(boofId, holder) : toSee(holder));
        else {
          const vanished = inReadersLanguage('This Poof has vanished.');
          postingStatus.tellFailure(isFresh ? vanished : failureMessage(noWayThrough()));
        }
      }
      takeRequest();
      const stopListening = onOpenBoofRequest(takeRequest);
      return () => {
        focused = false;
        stopListening();
      };
    }, []),
  );

  const overlays = (
    <>
      <BoofViewerModal group={group} onClose={() => setGroup(null)} />
      <BoofReplyThreadSheet target={target} onClose={() => setTarget(null)} />
    </>
  );
  const openBoofGroup = useCallback((opened: BoofGroup) => setGroup(toSee(opened)), []);
  return { openBoofGroup, overlays };
}
