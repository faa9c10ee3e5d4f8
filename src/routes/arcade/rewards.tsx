export { Rewards as default } from '@/android/arcade/rewards/Rewards';
