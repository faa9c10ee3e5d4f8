export { NearbyScreen as default } from '@/android/arcade/nearby/NearbyScreen';
