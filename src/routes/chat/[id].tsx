import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ChatScreen() {
  return <NotBuiltYet title={['Chat', 'المحادثة']} />;
}
