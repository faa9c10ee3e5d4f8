import { lazyDoor } from '@/core/shell/lazyDoor';

export const WatchDeskTab = lazyDoor(() => import('./desk/WatchDeskScreen')).piece('WatchDeskScreen');
