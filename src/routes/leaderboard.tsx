import { NotBuiltYet } from '@/core/shell/NotBuiltYet';

export default function Leaderboard() {
  return <NotBuiltYet title={['Leaderboard', 'لوحة الصدارة']} />;
}
