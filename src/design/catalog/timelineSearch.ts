/*
 * Holds the timeline search sheet's single English and Arabic text pair.
 */
import type { CopyLine } from './entries';

export const timelineSearch: readonly CopyLine[] = [['Girls only', 'للبنات فقط', 'timeline/SearchSheet']];
