/*
 * Provides the black full-screen frame for a single photo or video, and the message that takes the
 * medium's place when it fails to load. The frame puts a top bar with a close button above its
 * children. `LoadFailure` is meant as such a child: it fills the room below the bar and leaves the
 * new attempt to the caller's `retry`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Cover } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { StatusBar } from '@/platform/views/statusBar';

interface BlackScreenProps {
  /**
   * Called by the button in the bar and also handed to the cover as its `onClose`, so both ways
   * out end in the same place.
   */
  close: () => void;
  closeLabel: string;
  /** Shows a protected photo. */
  guarded?: boolean;
  /** Stands at the start of the top bar. */
  lead?: ReactNode;
  children: ReactNode;
}

/** The whole screen in black, for one photo or video. */
export function BlackScreen({ close, closeLabel, guarded, lead, children }: BlackScreenProps) {
  // The box around `lead` takes up the free width even when it is empty, which keeps the close
  // button at the end of the bar.
  return (
    <Cover form="full" guarded={guarded} onClose={close} style={styles.screen}>
      <StatusBar style="light" />
      <View style={styles.bar}>
        <View style={styles.lead}>{lead}</View>
        <Tap role="button" label={closeLabel} onPress={close} style={styles.button}>
          <Icon name="close" size={26} color="#FFFFFF" />
        </Tap>
      </View>
      {children}
    </Cover>
  );
}

/** Stands in place of what did not load. */
export function LoadFailure({ of, retry }: { of: 'photo' | 'video'; retry: () => void }) {
  // `aria-live` has a screen reader announce the failure, which appears without the person having
  // done anything.
  const { copy } = useCopy();
  return (
    <View style={styles.failure}>
      <Text aria-live="polite" style={styles.message}>
        {of === 'photo'
          ? copy("Couldn't load the photo", 'ما قدرنا نحمل الصورة')
          : copy("Couldn't load the video", 'ما قدرنا نحمل الفيديو')}
      </Text>
      <Tap role="button" onPress={retry} style={styles.retry}>
        <Text style={styles.retryText}>{copy('Try again', 'حاول مرة ثانية')}</Text>
      </Tap>
    </View>
  );
}

/**
 * The bar has a fixed height of 48, the same as its button, so the room for the children does not
 * depend on `lead`. Its start padding follows the reading direction.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: '#000000' },
  bar: { flexDirection: 'row', alignItems: 'center', height: 48 },
  lead: { flex: 1, paddingStart: 16 },
  button: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  failure: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
  message: { ...font(16), color: '#FFFFFF', textAlign: 'center' },
  retry: { minHeight: 44, paddingHorizontal: 20, justifyContent: 'center' },
  retryText: { ...font(16, 'semibold'), color: '#FFFFFF', textAlign: 'center' },
});
