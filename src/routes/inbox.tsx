import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Inbox() {
  return <NotBuiltYet title={['Inbox', 'الوارد']} />;
}
