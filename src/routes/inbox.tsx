import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Inbox() {
  return <NotBuiltYet title={['Inbox', 'الوارد']} />;
}
