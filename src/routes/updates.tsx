/*
 * Shows the desktop version where WEB_PORT is set, and otherwise the app updates. Any channel but
 * 'beta' becomes 'stable'.
 */
import { useLocalSearchParams } from 'expo-router';
import { WEB_PORT } from '@/core/shell/webPort';
import { AppUpdates, DesktopVersion } from '@/updates/AppUpdates';

export default function UpdatesRoute() {
  const { channel } = useLocalSearchParams<{ channel?: string }>();
  return WEB_PORT ? <DesktopVersion /> : <AppUpdates firstChannel={channel === 'beta' ? 'beta' : 'stable'} />;
}
