import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Friends() {
  return <NotBuiltYet title={['Friends', 'الأصدقاء']} />;
}
