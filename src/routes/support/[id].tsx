/*
 * Shows one support thread; the key gives another id a fresh screen.
 */
import { useLocalSearchParams } from 'expo-router';
import { SupportThread } from '@/support/threads/SupportThread';

export default function SupportThreadRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <SupportThread key={id} id={id} />;
}
