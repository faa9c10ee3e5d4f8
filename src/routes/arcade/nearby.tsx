import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function NearbyScreen() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
