import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function ComposerRoute() {
  return <NotBuiltYet title={['New post', 'منشور جديد']} />;
}
