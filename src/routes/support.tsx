import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function SupportEntry() {
  return <NotBuiltYet title={['Support', 'الدعم']} />;
}
