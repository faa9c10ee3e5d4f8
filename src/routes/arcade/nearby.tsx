import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function NearbyScreen() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
