import { ask } from '@/design/controls/alert';
import type { CopyChooser } from '@/design/copy';

/** Asks before a recording goes: nobody says the same thing twice. */
export const mayDeleteRecording = (copy: CopyChooser['copy']): Promise<boolean> =>
  ask({
    title: copy('Delete this recording?', 'تحذف التسجيل؟'),
    yes: copy('Delete', 'حذف'),
    no: copy('Cancel', 'إلغاء'),
    destructive: true,
  });
