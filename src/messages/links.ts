import { type Href, router } from 'expo-router';
import { openUrl } from '@/platform/system/openUrl';
import { appDestination } from './linkRules';

/** Opens a web link outside the app, or one of the app's own inside it. Throws when the link leads nowhere. */
export function openAppLink(link: string): void {
  if (link.startsWith('https://')) openUrl(link).catch(() => {});
  else router.push(appDestination(link) as Href);
}
