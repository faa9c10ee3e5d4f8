export { SupportEntry as default } from '@/support/threads/SupportEntry';
