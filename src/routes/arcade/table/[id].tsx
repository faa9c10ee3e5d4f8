import { useLocalSearchParams } from 'expo-router';
import { TableScreen } from '@/android/arcade/table/screen/TableScreen';
import { useOnlineTable } from '@/android/arcade/table/useOnlineTable';

/** `id` is a room's id, or a code that the player typed. */
export default function OnlineTable() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <TableScreen key={id} source={useOnlineTable(id)} />;
}
