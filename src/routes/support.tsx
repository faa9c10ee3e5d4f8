import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function SupportEntry() {
  return <NotBuiltYet title={['Support', 'الدعم']} />;
}
