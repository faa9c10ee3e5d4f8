import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Rewards() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
