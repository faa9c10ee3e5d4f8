import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function OfflineTable() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
