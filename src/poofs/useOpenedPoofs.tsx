import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import type { BoofGroup, BoofReplyTarget } from './boof';
import { BoofReplyThreadSheet, BoofViewerModal } from './door';
import { consumePendingOpenBoof, findBoofGroupByBoofId, onOpenBoofRequest, refreshBoofsTray } from './tray';

/**
 * For the screen that shows the tray: keeps it fresh, and opens what a ring or a notification asks for. The group is
 * held as it was opened, for the tray changes with every Poof that is seen.
 */
export function useOpenedPoofs() {
  const [group, setGroup] = useState<BoofGroup | null>(null);
  const [target, setTarget] = useState<BoofReplyTarget | null>(null);

  // A Poof may have ended while another app was in front.
  useRefreshWhenShown(refreshBoofsTray);
  useFocusEffect(
    useCallback(() => {
      let focused = true;
      async function takeRequest() {
        await refreshBoofsTray();
        // The inbox may replace this screen as it asks: the request then waits for the new one.
        const asked = focused && consumePendingOpenBoof();
        if (!asked) return;
        const { boofId, viewerId } = asked;
        const holder = findBoofGroupByBoofId(boofId);
        if (viewerId) setTarget({ boofId, threadViewerId: viewerId, title: holder?.name });
        else if (holder) setGroup(holder);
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
  return { openBoofGroup: setGroup, overlays };
}
