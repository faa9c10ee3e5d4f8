import { router } from 'expo-router';
import { openTimeline } from '@/core/shell/openTimeline';
import { requestOpenBoof } from '@/poofs/tray';
import { destinationOf, type Linked } from './destination';

/** Opens what a notification is about: from its row in the inbox, or from the system's shade. */
export function openNotification(notification: Linked): void {
  const destination = destinationOf(notification);
  if (!destination) return;
  if ('boofId' in destination) {
    // Poofs are shown by the home shell.
    requestOpenBoof(destination.boofId, destination.viewerId);
    openTimeline();
    return;
  }
  const { path } = destination;
  // The app may have been left with that very screen in front. Only a comment has to be gone to all the same.
  if (path.includes('?')) router.push(path);
  else router.navigate(path);
}
