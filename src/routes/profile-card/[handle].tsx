import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function ProfileCard() {
  return <NotBuiltYet title={['Profile', 'الملف الشخصي']} />;
}
