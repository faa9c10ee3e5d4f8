import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ProfileScreen() {
  return <NotBuiltYet title={['Profile', 'الملف الشخصي']} />;
}
