import { useLocalSearchParams } from 'expo-router';
import { ProfileScreen } from '@/profile/ProfileScreen';

export default function ProfileScreenRoute() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <ProfileScreen handle={handle} />;
}
