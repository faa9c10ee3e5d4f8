import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Ranking() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
