import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function PostDetailScreen() {
  return <NotBuiltYet title={['Post', 'المنشور']} />;
}
