import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ArcadeHome() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
