import { lazyTab } from '@/core/shell/lazyTab';

export const WatchDeskTab = lazyTab(() => import('./desk/WatchDeskScreen'), 'WatchDeskScreen');
