export { Friends as default } from '@/profile/lists/Friends';
