/*
 * Opens a table without a server room, from a setup read out of the address. Parameters that give
 * no setup lead back to the arcade.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import type { OfflineTableSetup } from '@/android/arcade/table/offlineRoom';
import { type OfflineParams, offlineSetupOf } from '@/android/arcade/table/offlineSetup';
import { TableScreen } from '@/android/arcade/table/screen/TableScreen';
import { useOfflineTable } from '@/android/arcade/table/useOfflineTable';

/**
 * A component of its own because useOfflineTable is a hook: it needs a setup, and a hook can't be
 * called behind a condition in OfflineTable.
 */
const Match = ({ setup }: { setup: OfflineTableSetup }) => <TableScreen source={useOfflineTable(setup)} />;

export default function OfflineTable() {
  const setup = offlineSetupOf(useLocalSearchParams<OfflineParams>());
  return setup ? <Match setup={setup} /> : <Redirect href="/arcade" />;
}
