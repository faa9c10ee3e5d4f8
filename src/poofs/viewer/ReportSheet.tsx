/*
 * Lists the reasons for reporting a Poof and hands the chosen one to the opener, which sends the
 * report and closes the sheet.
 */
import { ScrollView } from 'react-native';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { BOOF_REPORT_REASONS, type BoofReportReason } from '../boof';
import { OptionRow } from '../chrome/OptionRow';

interface ReportSheetProps {
  onReason(reason: BoofReportReason): void;
  onClose(): void;
}

export function ReportSheet({ onReason, onClose }: ReportSheetProps) {
  const { copy } = useCopy();
  // Typed as a full record, so a new reason without a label fails to compile. The order of the
  // rows comes from `BOOF_REPORT_REASONS`, not from here.
  const labels: Record<BoofReportReason, string> = {
    spam: copy('Spam or scam', 'سبام أو احتيال'),
    harassment: copy('Harassment', 'مضايقة'),
    inappropriate: copy('Inappropriate content', 'محتوى غير لائق'),
    misinformation: copy('Misinformation', 'معلومات مضللة'),
    other: copy('Other', 'سبب آخر'),
  };
  return (
    <ZuiSheet visible title={copy('Report Poof', 'الإبلاغ عن البوف')} onDismiss={onClose}>
      <ScrollView>
        {BOOF_REPORT_REASONS.map((reason) => (
          <OptionRow key={reason} label={labels[reason]} onPress={() => onReason(reason)} />
        ))}
      </ScrollView>
    </ZuiSheet>
  );
}
