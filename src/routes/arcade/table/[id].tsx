import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function OnlineTable() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
