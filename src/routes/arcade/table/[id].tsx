import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function OnlineTable() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
