/*
 * Takes a written problem report and sends it as an issue command to the settings path. The text
 * is kept by useWriting under the key 'report' and not in the form's edits; the form lends its run
 * and busy, and shows the fallback text if sending fails.
 */
import { createOutgoing } from '@/core/outgoing/outgoing';
import { useWriting, WORDS } from '@/core/outgoing/writing';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { SETTINGS_PATH, type SettingsCommand } from '../accountSettings';
import { SettingsCard, TextRow } from '../form/rows';
import { SAVED, type SettingsForm } from '../form/useSettingsForm';

/** Reports that the server does not have yet. */
const unsent = createOutgoing<string>('reports');
/** Half written as well: its writer goes back to see what it was that went wrong. */
const RULES = { ...WORDS, staysOnceSent: true };

export function ReportSection({ form }: { form: SettingsForm }) {
  const { copy } = useCopy();
  const { text, write, send } = useWriting(unsent, 'report', RULES);
  // Rebuilt on each render, so a press sends the text as it then stands; the other fields are
  // fixed.
  const input = { area: 'other', description: text, device: 'Android', page: '/settings/report' };
  const report = async () => {
    await send({ path: SETTINGS_PATH, body: { action: 'issue', input } satisfies SettingsCommand });
    return SAVED;
  };
  // TextRow wants a form, so it gets a small one whose only edit is the kept text and whose edit
  // function writes it back. Text made of blanks alone leaves the button disabled.
  return (
    <SettingsCard>
      <TextRow
        multiline
        form={{ edits: { issue: text }, edit: (_name, typed) => write(typed) }}
        name="issue"
        label="What went wrong?"
      />
      <Action
        label="Send report"
        disabled={form.busy || !text.trim()}
        onPress={() => form.run(report, { fallback: copy('Your report was not sent.', 'ما انرسل بلاغك.') })}
      />
    </SettingsCard>
  );
}
