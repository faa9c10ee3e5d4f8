import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Status() {
  return <NotBuiltYet title={['Service status', 'حالة الخدمة']} />;
}
