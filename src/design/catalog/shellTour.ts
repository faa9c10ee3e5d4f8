/*
 * Pairs the button texts of the shell tour with their Arabic, as lines for `entriesOf`.
 */
import type { CopyLine } from './entries';

const VIEW = 'timeline/shell/ShellTour';

/**
 * Words as common as 'Back' or 'Next' may stand in other areas too; the entry is then shared, so
 * their Arabic should agree.
 */
export const shellTour: readonly CopyLine[] = [
  ['Back', 'رجوع', VIEW],
  ['Done', 'تم', VIEW],
  ['Next', 'التالي', VIEW],
  ['Skip tour', 'تخطَّ الجولة', VIEW],
];
