/*
 * Shows a person's card once usePageBelow gives a truthy value, and starts it afresh for another
 * handle.
 */
import { useLocalSearchParams } from 'expo-router';
import { usePageBelow } from '@/core/shell/pageBelow';
import { ProfileCard } from '@/profile/card/ProfileCard';

export default function ProfileCardRoute() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return usePageBelow() && <ProfileCard key={handle} handle={handle} />;
}
