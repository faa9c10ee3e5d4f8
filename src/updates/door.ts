/*
 * Reaches the pill through a dynamic import, without importing its module statically.
 */
import { lazyDoor } from '@/core/shell/lazyDoor';

export const TimelineUpdatePill = lazyDoor(() => import('./TimelineUpdatePill')).piece('TimelineUpdatePill');
