export { Leaderboard as default } from '@/watching/leaderboard/Leaderboard';
