import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function SettingsSection() {
  return <NotBuiltYet title={['Settings', 'الإعدادات']} />;
}
