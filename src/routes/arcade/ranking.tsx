import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Ranking() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
