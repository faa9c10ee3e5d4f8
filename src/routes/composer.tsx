import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function ComposerRoute() {
  return <NotBuiltYet title={['New post', 'منشور جديد']} />;
}
