/*
 * Shows the status screen for the one incident in the address.
 */
import { useLocalSearchParams } from 'expo-router';
import { StatusScreen } from '@/support/status/StatusScreen';

export default function IncidentRoute() {
  return <StatusScreen id={useLocalSearchParams<{ id: string }>().id} />;
}
