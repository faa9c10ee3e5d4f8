import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function SettingsHome() {
  return <NotBuiltYet title={['Settings', 'الإعدادات']} />;
}
