import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function PostDetailScreen() {
  return <NotBuiltYet title={['Post', 'المنشور']} />;
}
