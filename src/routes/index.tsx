import { fetchIcons } from '@/design/controls/Icon';
import { fetchAhead } from '@/platform/system/laterScripts';
import { HomeScreen } from '@/timeline/shell/HomeShell';

/** The likeliest first. The composer must open without a connection too. */
const fetchNextScreens = () =>
  fetchAhead([
    fetchIcons,
    () => import('./post/[id]'),
    () => import('./composer'),
    () => import('@/poofs/viewer/pieces'),
    () => import('./profile/[handle]'),
    () => import('./inbox'),
    () => import('@/watching/desk/WatchDeskScreen'),
    () => import('./profile-card/[handle]'),
    () => import('./chat/[id]'),
    () => import('./title/[kind]/[id]'),
  ]);

export default function Home() {
  return <HomeScreen onRested={fetchNextScreens} />;
}
