export { ArcadeHome as default } from '@/android/arcade/home/ArcadeHome';
