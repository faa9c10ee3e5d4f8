import { screenValue } from '@/design/publication/store';

export const measure = (name: Parameters<typeof screenValue<'profile', 'profileCard'>>[2]) =>
  screenValue('profile', 'profileCard', name);
