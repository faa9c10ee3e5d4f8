export { Wrapped as default } from '@/watching/leaderboard/Wrapped';
