import { type Href, router } from 'expo-router';
import { requestOpenBoof } from '@/poofs/tray';
import { destinationOf, type Linked } from './destination';

/** Opens what a notification is about: from its row in the inbox, or from the system's shade. */
export function openNotification(notification: Linked): void {
  const destination = destinationOf(notification);
  if (!destination) return;
  if ('path' in destination) router.push(destination.path as Href);
  else {
    // Poofs are shown by the home shell.
    requestOpenBoof(destination.boofId, destination.viewerId);
    router.replace('/');
  }
}
