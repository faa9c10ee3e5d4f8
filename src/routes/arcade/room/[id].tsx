/*
 * Sends a room address on to the table route with the same id, so one route draws both.
 */
import { useLocalSearchParams } from 'expo-router';
import { EntryRedirect } from '@/core/shell/EntryRedirect';

/** A shared table link. */
export default function RoomLink() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <EntryRedirect to={{ pathname: '/arcade/table/[id]', params: { id } }} />;
}
