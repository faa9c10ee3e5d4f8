import { type Href, router } from 'expo-router';
import { ORIGIN } from '@/core/mediaUrls';
import { openUrl } from '@/platform/system/openUrl';
import { appDestination, invitedTo } from './linkRules';

/** Opens a web link outside the app, or one of the app's own inside it. Throws when the link leads nowhere. */
export function openAppLink(link: string): void {
  // Our own server may be reached without TLS, at home or on this machine.
  const own = link.startsWith(`${ORIGIN}/`);
  const invitation = own && invitedTo(link.slice(ORIGIN.length));
  if (invitation) router.push(invitation as Href);
  else if (own || link.startsWith('https://')) openUrl(link).catch(() => {});
  else router.push(appDestination(link) as Href);
}
