import type { CopyLine } from './entries';

export const timelineSearch: readonly CopyLine[] = [['Girls only', 'بنات فقط', 'timeline/SearchSheet']];
