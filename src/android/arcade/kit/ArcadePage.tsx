import type { ReactElement, ReactNode, Ref } from 'react';
import { type RefreshControlProps, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useGoBack } from '@/core/shell/goBack';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { directionProps } from '@/platform/text/textDirection';
import { HEEDS_FINGERS } from '@/platform/touch/lifted';
import { ownColors } from '@/platform/views/ownColors';
import { StatusBar } from '@/platform/views/statusBar';
import { Banner, IconButton } from './controls';

export interface ArcadePageProps {
  title: string;
  /** A second word of the title, in the accent colour. */
  accent?: string;
  trailing?: ReactNode;
  notice?: string | null;
  /** Stays in sight under the notice while the page scrolls. */
  pinned?: ReactNode;
  /** The same below the page, for what a long one would hide. */
  foot?: ReactNode;
  refreshControl?: ReactElement<RefreshControlProps>;
  /** Switches scrolling off, for games that are played by swipes. */
  still?: boolean;
  backdrop?: ReactNode;
  /** A column that is shorter than the page stands at its foot, by the thumb. */
  low?: boolean;
  scrollRef?: Ref<ScrollView>;
  columnRef?: Ref<View>;
  /** Where "Back" does more than leave. */
  goBack?(): void;
  children?: ReactNode;
}

const isDark = (color: string) => Number.parseInt(color.slice(1, 3), 16) < 128;

/** The frame of every arcade screen. */
export function ArcadePage({
  title,
  accent,
  trailing,
  notice,
  pinned,
  foot,
  refreshControl,
  still = false,
  backdrop,
  low = false,
  scrollRef,
  columnRef,
  goBack,
  children,
}: ArcadePageProps) {
  const { token } = useZuiTheme();
  const { ar, copy } = useCopy();
  const insets = useSafeAreaInsets();
  const narrow = useWindowDimensions().width < 360;
  const leave = useGoBack();
  return (
    <View style={[styles.fill, ownColors, { backgroundColor: token('bg'), paddingTop: insets.top }]}>
      {backdrop}
      <StatusBar style={isDark(token('bg')) ? 'light' : 'dark'} />
      <View style={[styles.header, narrow && styles.tight]}>
        <IconButton
          icon={ar ? 'chevron-forward' : 'chevron-back'}
          label={copy('Back', 'رجوع')}
          onPress={goBack ?? leave}
        />
        <Text
          {...directionProps(ar)}
          role="heading"
          level={1}
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.7}
          size={17}
          weight="bold"
          tone="fg"
          style={styles.title}
        >
          {accent ? `${title} ` : title}
          {!!accent && (
            <Text size={17} weight="bold" tone="accent">
              {accent}
            </Text>
          )}
        </Text>
        {trailing || <View style={styles.spacer} />}
      </View>
      {!!notice && <Banner text={notice} />}
      {pinned}
      <KeyboardAvoider style={styles.fill}>
        <ScrollView
          ref={scrollRef}
          {...HEEDS_FINGERS}
          refreshControl={refreshControl}
          scrollEnabled={!still}
          keyboardShouldPersistTaps="handled"
          style={styles.fill}
          contentContainerStyle={low && styles.low}
        >
          <View ref={columnRef} style={[styles.column, { marginBottom: foot ? 10 : insets.bottom + 28 }]}>
            {children}
          </View>
        </ScrollView>
        {!!foot && <View style={[styles.column, { marginBottom: insets.bottom + 16 }]}>{foot}</View>}
      </KeyboardAvoider>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 16, paddingVertical: 10 },
  // A table has up to five buttons there, which would leave no room for its name.
  tight: { gap: 4, paddingHorizontal: 10 },
  title: { flex: 1, textAlign: 'center' },
  spacer: { width: 36 },
  low: { flexGrow: 1, justifyContent: 'flex-end' },
  column: {
    width: '100%',
    maxWidth: 460,
    alignSelf: 'center',
    gap: 16,
    paddingHorizontal: 16,
    paddingTop: 6,
    // A mouse that begins beside a card would select what it passes, and the browser then drags that in place of the card.
    userSelect: 'none',
  },
});
