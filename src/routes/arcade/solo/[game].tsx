import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Solo() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
