/*
 * Shows the home screen and gives it the list of what to load next. Icons, glyphs and reaction
 * faces come before the screens in that list.
 */
import { fetchIcons } from '@/design/controls/Icon';
import { fetchGlyphs } from '@/design/icons/Glyph';
import { fetchFaces } from '@/design/icons/ReactionFace';
import { fetchAhead } from '@/platform/system/laterScripts';
import { HomeScreen } from '@/timeline/shell/HomeShell';

/** The likeliest first. The composer must open without a connection too. */
const fetchNextScreens = () =>
  fetchAhead([
    fetchIcons,
    fetchGlyphs,
    fetchFaces,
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

/**
 * The function is passed on, not called, so HomeScreen decides when the loading begins. Wrapping
 * the imports in functions keeps them from starting with this module.
 */
export default function Home() {
  return <HomeScreen onRested={fetchNextScreens} />;
}
