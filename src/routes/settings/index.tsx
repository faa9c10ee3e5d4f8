import { ScrollView } from 'react-native';
import { AndroidPushSettings } from '@/core/push/AndroidPushSettings';
import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';

/** Notifications and signing out; the other settings come with a later release. */
export default function SettingsHome() {
  const { copy } = useCopy();
  const { signOut, loading } = useSession();
  return (
    <Page title={copy('Settings', 'الإعدادات')}>
      <ScrollView contentContainerStyle={{ padding: 20, gap: 12 }}>
        <AndroidPushSettings />
        <Action quiet label={copy('Sign out', 'تسجيل الخروج')} disabled={loading} onPress={signOut} />
        <Notice message={copy('The other settings are on their way.', 'باقي الإعدادات في الطريق.')} />
      </ScrollView>
    </Page>
  );
}
