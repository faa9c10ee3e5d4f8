import { useNextScreens } from '@/core/shell/nextScreens';
import { SettingsHome } from '@/settings/home/SettingsHome';

export { SettingsFailure as ErrorBoundary } from '@/settings/home/SettingsHome';

const NEXT = [
  () => import('./[section]'),
  () => import('../arcade'),
  // Signing out leads over these, also without a connection.
  () => import('../+not-found'),
  () => import('../auth'),
];

export default function Settings() {
  useNextScreens(NEXT);
  return <SettingsHome />;
}
