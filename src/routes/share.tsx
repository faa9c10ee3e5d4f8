import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function IncomingShareRoute() {
  return <NotBuiltYet title={['Share', 'مشاركة']} />;
}
