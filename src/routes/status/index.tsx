/*
 * Shows the status screen, with its history only when the address says history=true.
 */
import { useLocalSearchParams } from 'expo-router';
import { StatusScreen } from '@/support/status/StatusScreen';

export default function StatusRoute() {
  return <StatusScreen history={useLocalSearchParams<{ history?: string }>().history === 'true'} />;
}
