import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Wrapped() {
  return <NotBuiltYet title={['Your year', 'سنتك']} />;
}
