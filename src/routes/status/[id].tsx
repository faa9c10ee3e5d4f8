import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Incident() {
  return <NotBuiltYet title={['Service status', 'حالة الخدمة']} />;
}
