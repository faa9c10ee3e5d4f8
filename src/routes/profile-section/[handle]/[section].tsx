import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ProfileSection() {
  return <NotBuiltYet title={['Profile', 'الملف الشخصي']} />;
}
