import { router } from 'expo-router';
import { ORIGIN } from '@/core/mediaUrls';
import { openUrl } from '@/platform/system/openUrl';
import { appDestination, screenAt } from './linkRules';

/** Opens a web link outside the app, or one of the app's own inside it. Throws when the link leads nowhere. */
export function openAppLink(written: string): void {
  // What keeps a "#" in front of its word is no part of an address.
  const link = written.replace(/[\u200e\u200f]/g, '');
  // To a phone's browser the reader would be a stranger.
  const own = screenAt(link, ORIGIN);
  if (own) router.push(own);
  else if (/^https?:/.test(link)) openUrl(link).catch(() => {});
  else router.push(appDestination(link));
}
