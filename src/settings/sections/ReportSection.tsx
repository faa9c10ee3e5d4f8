import { Action } from '@/design/controls/Action';
import { SettingsCard, TextRow } from '../form/rows';
import type { SettingsForm } from '../form/useSettingsForm';

export function ReportSection({ form }: { form: SettingsForm }) {
  const description = form.edits.issue ?? '';
  const input = { area: 'other', description, device: 'Android', page: '/settings/report' };
  return (
    <SettingsCard>
      <TextRow multiline form={form} name="issue" label="What went wrong?" />
      <Action
        label="Send report"
        disabled={form.busy || !description.trim()}
        onPress={() => form.save({ action: 'issue', input })}
      />
    </SettingsCard>
  );
}
