import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function AppUpdates() {
  return <NotBuiltYet title={['Updates', 'التحديثات']} />;
}
