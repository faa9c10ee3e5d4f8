import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ProfileCard() {
  return <NotBuiltYet title={['Profile', 'الملف الشخصي']} />;
}
