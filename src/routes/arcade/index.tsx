/*
 * Shows the arcade's home and hands useNextScreens the routes that lead on from it.
 */
import { ArcadeHome } from '@/android/arcade/home/ArcadeHome';
import { useNextScreens } from '@/core/shell/nextScreens';

/**
 * Kept outside the component so that each render passes the same array.
 */
const NEXT = [() => import('./table/[id]'), () => import('./offline/[game]'), () => import('./solo/[game]')];

export default function Arcade() {
  useNextScreens(NEXT);
  return <ArcadeHome />;
}
