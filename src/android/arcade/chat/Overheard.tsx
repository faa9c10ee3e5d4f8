/*
 * Floats one message over the table below the header, and opens the chat when it is tapped. What
 * is shown, and for how long, is up to the caller through `message`.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Text } from '@/design/Text';
import { zuiShadow } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { TableChatMessage } from '../table/room';
import { useArcadeCopy, usePanel } from '../ui';

/**
 * Added to the safe area: with an inset of 24 the bubble starts at 82.
 */
const BELOW_HEADER = 58;

/** What somebody has just said, for a moment over the table: nothing below it moves. */
export function Overheard({ message, open }: { message: TableChatMessage | null; open(): void }) {
  const { copy } = useArcadeCopy();
  const { top } = useSafeAreaInsets();
  const panel = usePanel();
  // The outer view stays while there is no message, so the live region already exists when one
  // appears.
  return (
    <View aria-live="polite" style={[styles.place, { top: top + BELOW_HEADER }]}>
      {message && (
        <Tap
          role="button"
          hint={copy('Table chat', 'سوالف الطاولة')}
          onPress={open}
          style={[styles.bubble, panel]}
        >
          <Text size={11} weight="bold" tone="quiet">
            {message.senderName}
          </Text>
          <Text numberOfLines={2} size={15} tone="fg">
            {message.body}
          </Text>
        </Tap>
      )}
    </View>
  );
}

/**
 * box-none lets touches beside the bubble reach the table, though the view spans its width.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', left: 16, right: 16, alignItems: 'center', pointerEvents: 'box-none' },
  bubble: {
    maxWidth: 340,
    borderRadius: 16,
    paddingHorizontal: 14,
    paddingVertical: 8,
    ...zuiShadow('rgba(0,0,0,0.3)', 4, 16),
  },
});
