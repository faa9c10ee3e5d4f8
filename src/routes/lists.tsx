import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Lists() {
  return <NotBuiltYet title={['Lists', 'القوائم']} />;
}
