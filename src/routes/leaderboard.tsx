import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function Leaderboard() {
  return <NotBuiltYet title={['Leaderboard', 'لوحة الصدارة']} />;
}
