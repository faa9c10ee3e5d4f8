import { type Href, router } from 'expo-router';
import { requestOpenBoof } from '@/poofs/tray';
import { destinationOf, type Linked } from './destination';

/**
 * Opens what a notification is about: from its row in the inbox, or from the system's shade. That may be over a game, which
 * ends with its screen: then the timeline with the Poofs opens above it.
 */
export function openNotification(notification: Linked, isPlaying = false): void {
  const destination = destinationOf(notification);
  if (!destination) return;
  if ('boofId' in destination) {
    // Poofs are shown by the home shell.
    requestOpenBoof(destination.boofId, destination.viewerId);
    if (isPlaying) router.navigate('/');
    else router.dismissTo('/');
    return;
  }
  const path = destination.path as Href;
  // The app may have been left with that very screen in front. Only a comment has to be gone to all the same.
  if (destination.path.includes('?')) router.push(path);
  else router.navigate(path);
}
