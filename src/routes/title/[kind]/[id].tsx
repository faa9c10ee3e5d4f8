import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function TitleRoute() {
  return <NotBuiltYet title={['Film or show', 'فيلم أو مسلسل']} />;
}
