import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Cover } from '@/design/controls/Cover';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';

export interface CardSheetProps {
  /** English, looked up in the text catalogue. */
  title: string;
  /** The sheet cannot be left meanwhile. */
  busy?: boolean;
  /** Holds the content still, while something in it is dragged. */
  still?: boolean;
  close(): void;
  /** For a tapped notification, where `close` only leads back to another sheet. */
  leave?(): void;
  children: ReactNode;
}

/** The whole screen, sliding up: the frame of the card editor and of the card library. */
export function CardSheet({
  title,
  busy = false,
  still = false,
  close,
  leave = close,
  children,
}: CardSheetProps) {
  const { token } = useZuiTheme();
  return (
    <Cover
      form="full"
      entrance="slide"
      label={title}
      onClose={() => busy || close()}
      onLeave={() => busy || leave()}
      style={{ backgroundColor: token('bg') }}
    >
      <View style={styles.header}>
        <Text translate role="heading" size={20} weight="bold" tone="fg">
          {title}
        </Text>
        <Action quiet label="Close" disabled={busy} onPress={close} />
      </View>
      <ScrollView
        scrollEnabled={!still}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.column}
      >
        {children}
      </ScrollView>
    </Cover>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 18,
    paddingVertical: 8,
  },
  column: { gap: 12, paddingHorizontal: 18, paddingTop: 4, paddingBottom: 24 },
});
