import { Redirect, useLocalSearchParams } from 'expo-router';

/** A shared table link. */
export default function RoomLink() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Redirect href={{ pathname: '/arcade/table/[id]', params: { id } }} />;
}
