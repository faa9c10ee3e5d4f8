import { useEffect } from 'react';
import { discardOtherPush, syncFcmPush, syncPush } from '@/core/push/registration';
import { useSession } from '@/core/session';
import { leaveCovers } from '@/core/shell/covers';
import { onActiveChange } from '@/platform/system/appState';
import { onNotificationTap } from '@/platform/system/notifications';
import { openNotification } from './openNotification';

/** Keeps the signed-in account's push channels registered, and opens what is tapped. Draws nothing. */
export function AndroidPushSync() {
  const { checked, restoreError, userId } = useSession();
  useEffect(() => {
    // While nobody can tell who is signed in, no channel ends.
    if (!checked || restoreError) return;
    const sync = async () => {
      try {
        await discardOtherPush(userId);
        if (userId) await Promise.allSettled([syncPush(userId), syncFcmPush(userId)]);
      } catch {
        // The next activation tries again.
      }
    };
    void sync();
    return onActiveChange((active) => {
      if (active) void sync();
    });
  }, [checked, restoreError, userId]);
  useEffect(() => {
    if (!checked || !userId) return;
    let signedIn = true;
    const stopListening = onNotificationTap(async (subject) => {
      if (subject.owner !== userId) return;
      await leaveCovers();
      if (signedIn) openNotification(subject);
    });
    return () => {
      signedIn = false;
      stopListening();
    };
  }, [checked, userId]);
  return null;
}
