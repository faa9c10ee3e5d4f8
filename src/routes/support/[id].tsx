import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function SupportThread() {
  return <NotBuiltYet title={['Support', 'الدعم']} />;
}
