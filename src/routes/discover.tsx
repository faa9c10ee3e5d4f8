import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Discover() {
  return <NotBuiltYet title={['Discover', 'اكتشف']} />;
}
