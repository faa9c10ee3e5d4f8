import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Messages() {
  return <NotBuiltYet title={['Messages', 'الرسائل']} />;
}
