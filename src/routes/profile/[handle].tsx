/*
 * Shows a profile and names the settings as the next screen. Without a key, a changed handle
 * reaches the same ProfileScreen as a new prop.
 */
import { useLocalSearchParams } from 'expo-router';
import { useNextScreens } from '@/core/shell/nextScreens';
import { ProfileScreen } from '@/profile/ProfileScreen';

const NEXT = [() => import('../settings')];

export default function ProfileScreenRoute() {
  useNextScreens(NEXT);
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <ProfileScreen handle={handle} />;
}
