/*
 * Shows the discover page and names the title route as the likely next screen.
 */
import { useNextScreens } from '@/core/shell/nextScreens';
import { Discover } from '@/watching/discover/Discover';

const NEXT = [() => import('./title/[kind]/[id]')];

export default function DiscoverRoute() {
  useNextScreens(NEXT);
  return <Discover />;
}
