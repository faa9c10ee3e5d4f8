/*
 * Loads the watch desk screen through a dynamic import, by its export name.
 */
import { lazyPart } from '@/core/shell/lazyPart';

export const WatchDeskTab = lazyPart(() => import('./desk/WatchDeskScreen'), 'WatchDeskScreen');
