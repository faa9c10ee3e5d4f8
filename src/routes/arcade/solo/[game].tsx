import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Solo() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
