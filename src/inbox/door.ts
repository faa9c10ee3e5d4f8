/*
 * Wraps the inbox screen so that its code is imported on demand.
 */
import { lazyPart } from '@/core/shell/lazyPart';

export const InboxTab = lazyPart(() => import('./InboxScreen'), 'InboxScreen');
