import { useNextScreens } from '@/core/shell/nextScreens';
import { SettingsHome } from '@/settings/home/SettingsHome';

export { SettingsFailure as ErrorBoundary } from '@/settings/home/SettingsHome';

const NEXT = [() => import('./[section]'), () => import('../arcade')];

export default function Settings() {
  useNextScreens(NEXT);
  return <SettingsHome />;
}
