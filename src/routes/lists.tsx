/*
 * Shows the lists, opened at the section from the address if there is one.
 */
import { useLocalSearchParams } from 'expo-router';
import { Lists } from '@/watching/lists/Lists';

export default function ListsRoute() {
  return <Lists section={useLocalSearchParams<{ section?: string }>().section} />;
}
