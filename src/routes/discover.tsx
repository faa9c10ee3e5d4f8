import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Discover() {
  return <NotBuiltYet title={['Discover', 'اكتشف']} />;
}
