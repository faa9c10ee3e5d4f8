import { useRouter } from 'expo-router';
import { NotBuiltYet } from '@/core/shell/NotBuiltYet';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';

export default function ProfileScreen() {
  const router = useRouter();
  const { copy } = useCopy();
  return (
    <NotBuiltYet title={['Profile', 'الملف الشخصي']}>
      <Action quiet label={copy('Settings', 'الإعدادات')} onPress={() => router.push('/settings')} />
    </NotBuiltYet>
  );
}
