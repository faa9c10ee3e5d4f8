import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Friends() {
  return <NotBuiltYet title={['Friends', 'الأصدقاء']} />;
}
