import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function ProfileSection() {
  return <NotBuiltYet title={['Profile', 'الملف الشخصي']} />;
}
