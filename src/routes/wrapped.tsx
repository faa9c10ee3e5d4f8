import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Wrapped() {
  return <NotBuiltYet title={['Your year', 'سنتك']} />;
}
