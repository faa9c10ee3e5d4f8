export { HomeScreen as default } from '@/timeline/shell/HomeShell';
