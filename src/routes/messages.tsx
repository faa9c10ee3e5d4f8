import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Messages() {
  return <NotBuiltYet title={['Messages', 'الرسائل']} />;
}
