import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function SupportThread() {
  return <NotBuiltYet title={['Support', 'الدعم']} />;
}
