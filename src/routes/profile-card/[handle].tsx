import { useLocalSearchParams } from 'expo-router';
import { ProfileCard } from '@/profile/card/ProfileCard';

export default function ProfileCardRoute() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <ProfileCard key={handle} handle={handle} />;
}
