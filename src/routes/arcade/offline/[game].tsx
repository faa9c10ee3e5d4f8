import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function OfflineTable() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
