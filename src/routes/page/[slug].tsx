import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function PublishedPageRoute() {
  return <NotBuiltYet title={['Page', 'صفحة']} />;
}
