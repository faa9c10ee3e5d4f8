import { StyleSheet, View } from 'react-native';
import { Slanted, useArcadeCopy } from '../../ui';
import type { TableSource } from '../room';

/** For a player whose seat plays by itself. It stands outside the page that scrolls, for every second counts. */
export function WayBack({ source }: { source: TableSource }) {
  const { copy } = useArcadeCopy();
  const { table, busy } = source;
  if (table?.status !== 'playing') return null;
  if (!table.state.autoPlaySeats?.some((seat) => seat === table.mySeat)) return null;
  return (
    <View style={styles.column}>
      <Slanted
        label={copy("I'm back", 'رجعت')}
        icon="hand-left"
        disabled={busy}
        onPress={() => source.play({ action: 'resume' })}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: 460, alignSelf: 'center', paddingHorizontal: 16, paddingBottom: 8 },
});
