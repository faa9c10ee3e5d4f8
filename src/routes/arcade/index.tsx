import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function ArcadeHome() {
  return <NotBuiltYet title={['Arcade', 'الأركيد']} />;
}
