import type { ReactNode } from 'react';
import { Modal, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '@/design/controls/Icon';
import { StatusBar } from '@/platform/views/statusBar';

interface BlackScreenProps {
  close: () => void;
  closeLabel: string;
  /** Stands at the start of the top bar. */
  lead?: ReactNode;
  children: ReactNode;
}

/** The whole screen in black, for one photo or video. */
export function BlackScreen({ close, closeLabel, lead, children }: BlackScreenProps) {
  const insets = useSafeAreaInsets();
  return (
    <Modal
      visible
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      onRequestClose={close}
    >
      <StatusBar style="light" />
      <View style={[styles.screen, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
        <View style={styles.bar}>
          <View style={styles.lead}>{lead}</View>
          <Pressable role="button" aria-label={closeLabel} onPress={close} style={styles.button}>
            <Icon name="close" size={26} color="#FFFFFF" />
          </Pressable>
        </View>
        {children}
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000000' },
  bar: { flexDirection: 'row', alignItems: 'center', height: 48 },
  lead: { flex: 1, paddingStart: 16 },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
});
