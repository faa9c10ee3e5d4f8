import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function AppUpdates() {
  return <NotBuiltYet title={['Updates', 'التحديثات']} />;
}
