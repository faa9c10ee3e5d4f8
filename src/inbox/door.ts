import { lazyTab } from '@/core/shell/lazyTab';

export const InboxTab = lazyTab(() => import('./InboxScreen'), 'InboxScreen');
