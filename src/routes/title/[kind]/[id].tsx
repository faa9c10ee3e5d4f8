import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function TitleRoute() {
  return <NotBuiltYet title={['Film or show', 'فيلم أو مسلسل']} />;
}
