import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Incident() {
  return <NotBuiltYet title={['Service status', 'حالة الخدمة']} />;
}
