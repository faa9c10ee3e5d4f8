/*
 * Gives a function that pushes a section of a person's profile, addressed by username or, where
 * that is empty, by id.
 */
import { useRouter } from 'expo-router';
import type { Profile } from './profile';

export function useOpenSection({ username, id }: Profile): (section: string) => void {
  const router = useRouter();
  return (section) =>
    router.push({
      pathname: '/profile-section/[handle]/[section]',
      params: { handle: username || id, section },
    });
}
