import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Status() {
  return <NotBuiltYet title={['Service status', 'حالة الخدمة']} />;
}
