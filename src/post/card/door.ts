import { lazyDoor } from '@/core/shell/lazyDoor';

/** Few of those who open a profile make cards, so the editor is not fetched with it. */
export const CardLibrary = lazyDoor(() => import('./CardLibrary')).piece('CardLibrary');
