export { HomeScreen as default } from '@/timeline/HomeShell';
