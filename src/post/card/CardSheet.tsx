import type { ReactNode } from 'react';
import { Modal, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Action } from '@/design/controls/Action';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';

export interface CardSheetProps {
  /** English, looked up in the text catalogue. */
  title: string;
  /** It cannot be left meanwhile. */
  busy?: boolean;
  /** Holds the content still, while something in it is dragged. */
  still?: boolean;
  close(): void;
  children: ReactNode;
}

/** The whole screen, sliding up: the frame of the card editor and of the card library. */
export function CardSheet({ title, busy = false, still = false, close, children }: CardSheetProps) {
  const { token } = useZuiTheme();
  const insets = useSafeAreaInsets();
  return (
    <Modal
      visible
      statusBarTranslucent
      navigationBarTranslucent
      animationType="slide"
      onRequestClose={() => busy || close()}
    >
      <KeyboardAvoider style={[styles.sheet, { backgroundColor: token('bg'), paddingTop: insets.top }]}>
        <View style={styles.header}>
          <Text translate role="heading" size={20} weight="bold" tone="fg">
            {title}
          </Text>
          <Action quiet label="Close" disabled={busy} onPress={close} />
        </View>
        <ScrollView
          scrollEnabled={!still}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.column, { paddingBottom: 24 + insets.bottom }]}
        >
          {children}
        </ScrollView>
      </KeyboardAvoider>
    </Modal>
  );
}

const styles = StyleSheet.create({
  sheet: { flex: 1 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 18,
    paddingVertical: 8,
  },
  column: { gap: 12, paddingHorizontal: 18, paddingTop: 4 },
});
