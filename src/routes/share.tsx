/*
 * Reads an incoming share out of the address for its screen. A posted parameter counts by being
 * there, whatever its value, so posted=false also means posted.
 */
import { useLocalSearchParams } from 'expo-router';
import { IncomingShareScreen } from '@/composer/share/IncomingShareScreen';
import { parseShareParams } from '@/core/links/shareParams';

export default function IncomingShareRoute() {
  const params = useLocalSearchParams();
  return <IncomingShareScreen {...parseShareParams(params)} isPosted={params.posted !== undefined} />;
}
