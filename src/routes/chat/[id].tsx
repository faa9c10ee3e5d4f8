import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function ChatScreen() {
  return <NotBuiltYet title={['Chat', 'المحادثة']} />;
}
