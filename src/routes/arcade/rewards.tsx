import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Rewards() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
