export { Ranking as default } from '@/android/arcade/rewards/Ranking';
