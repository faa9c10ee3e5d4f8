import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function SettingsSection() {
  return <NotBuiltYet title={['Settings', 'الإعدادات']} />;
}
