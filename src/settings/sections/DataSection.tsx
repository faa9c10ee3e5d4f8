/*
 * Offers downloads of the account's archives and the request to delete the account, all through
 * the shared form, whose busy flag disables the buttons while it works. Both exports go the same
 * way: a key of ARCHIVES gives the path and file name, and download runs inside form.run.
 */
import { ARCHIVES } from '@/core/data/archives';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { SettingsCard } from '../form/rows';
import type { SettingsForm } from '../form/useSettingsForm';
import { download } from './download';

function ExportButton({
  form,
  label,
  archive,
}: {
  form: SettingsForm;
  label: string;
  archive: keyof typeof ARCHIVES;
}) {
  const { copy } = useCopy();
  const { path, fileName } = ARCHIVES[archive];
  const fetchArchive = () =>
    form.run(() => download(path, fileName).then(() => ''), {
      fallback: copy('Could not download your data.', 'ما قدرنا ننزّل بياناتك.'),
    });
  return <Action label={label} disabled={form.busy} onPress={fetchArchive} />;
}

/**
 * Draws nothing until the settings have arrived, and nothing for an account without the bulkPhotos
 * perk.
 */
export const PhotoExport = ({ form }: { form: SettingsForm }) =>
  form.remote.data?.perks.bulkPhotos ? (
    <ExportButton form={form} label="Download all photos" archive="photos" />
  ) : null;

export function DataSection({ form }: { form: SettingsForm }) {
  // Nothing is sent unless the question is answered with yes; the command then carries the word
  // DELETE as its confirmation.
  async function requestDeletion() {
    const sure = await ask({
      title: 'Request account deletion?',
      message: 'Your request will be reviewed. Download your data first if you want to keep a copy.',
      yes: 'Request deletion',
      destructive: true,
    });
    if (sure) await form.save({ action: 'deleteAccount', confirmation: 'DELETE' });
  }

  return (
    <SettingsCard>
      <PhotoExport form={form} />
      <ExportButton form={form} label="Download my data" archive="account" />
      <Action quiet label="Request account deletion" disabled={form.busy} onPress={requestDeletion} />
    </SettingsCard>
  );
}
