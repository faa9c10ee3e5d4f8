/*
 * Passes a person's handle and a section name from the address to ProfileSection, which gets both
 * unchecked.
 */
import { useLocalSearchParams } from 'expo-router';
import { ProfileSection } from '@/profile/lists/ProfileSection';

export default function ProfileSectionRoute() {
  const { handle, section } = useLocalSearchParams<{ handle: string; section: string }>();
  return <ProfileSection handle={handle} section={section} />;
}
