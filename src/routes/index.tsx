import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function HomeRoute() {
  return <NotBuiltYet title={['Zemb', 'زمب']} />;
}
