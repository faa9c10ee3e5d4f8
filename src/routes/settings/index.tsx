import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';

/** The other settings come with a later release; signing out cannot wait for them. */
export default function SettingsHome() {
  const { copy } = useCopy();
  const { signOut, loading } = useSession();
  return (
    <Page title={copy('Settings', 'الإعدادات')}>
      <Notice message={copy('The settings are on their way.', 'الإعدادات في الطريق.')} />
      <Action quiet label={copy('Sign out', 'تسجيل الخروج')} disabled={loading} onPress={signOut} />
    </Page>
  );
}
