import { lazyDoor } from '@/core/shell/lazyDoor';

export const InboxTab = lazyDoor(() => import('./InboxScreen')).piece('InboxScreen');
