import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function IncomingShareRoute() {
  return <NotBuiltYet title={['Share', 'مشاركة']} />;
}
