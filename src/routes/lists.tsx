import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Lists() {
  return <NotBuiltYet title={['Lists', 'القوائم']} />;
}
