import { SHELL_TOUR_STEPS } from '@/timeline/shell/shellTourSteps';
import type { CopyLine } from './entries';

const VIEW = 'timeline/shell/ShellTour';

export const shellTour: readonly CopyLine[] = [
  ['Back', 'رجوع', VIEW],
  ['Done', 'تم', VIEW],
  ['Next', 'التالي', VIEW],
  ['Skip tour', 'تخطَّ الجولة', VIEW],
  ...SHELL_TOUR_STEPS.flatMap((step): CopyLine[] => [
    [step.title, step.titleAr, VIEW],
    [step.body, step.bodyAr, VIEW],
    ...(step.bodyWide && step.bodyWideAr ? [[step.bodyWide, step.bodyWideAr, VIEW] as const] : []),
  ]),
];
