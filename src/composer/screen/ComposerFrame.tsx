/*
 * Draws the card around a post being written, with a title bar over the given content and a footer
 * under it, and decides what a wish to leave leads to. The overlay, the scrim and the close button
 * share one close request, which does nothing while busy, leaves at once when nothing is dirty,
 * and otherwise asks the writer. The frame holds no part of the post: its props say whether there
 * is something to lose and how to save or discard it.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { playChooserClose } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { useGoBack } from '@/core/shell/goBack';
import { type AlertButton, alert } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { well } from '@/design/controls/well';
import { Glyph } from '@/design/icons/Glyph';
import { useDesignRevision } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { StaysPut } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Overlay } from '@/platform/window/Overlay';

export interface ComposerFrameProps {
  title: string;
  /** Leaving would lose something. */
  dirty: boolean;
  /**
   * Blocks closing by any of the three ways, not just the button.
   */
  busy: boolean;
  footer: ReactNode;
  /**
   * Left out when the post can't be kept; the question then offers no saving.
   */
  onSaveDraft?: () => Promise<unknown>;
  onDiscard(): void;
  children: ReactNode;
}

/**
 * Builds the close request from the frame's props. It is made anew at each render, so a tap is
 * judged by the dirty and busy of the latest one.
 */
function useCloseRequest({ dirty, busy, onSaveDraft, onDiscard }: ComposerFrameProps): () => void {
  const goBack = useGoBack();
  const leave = () => {
    playChooserClose();
    goBack();
  };
  // The discarding comes before the going back, while the screen that owns the post still stands.
  const discard = () => {
    onDiscard();
    leave();
  };
  // Leaves once the save has succeeded. If it fails, an alert says why and the composer stays open
  // with the text in it.
  const save = () =>
    onSaveDraft?.().then(leave, (failure) => alert('Could not save draft', failureMessage(failure)));

  return () => {
    if (busy) return;
    // With nothing to lose there is no question, and onDiscard is not called either.
    if (!dirty) return leave();
    const saving: AlertButton[] = onSaveDraft ? [{ text: 'Save draft', onPress: save }] : [];
    alert('Discard this moment?', 'Your changes will be lost.', [
      { text: 'Keep writing', style: 'cancel' },
      ...saving,
      { text: 'Discard', style: 'destructive', onPress: discard },
    ]);
  };
}

/** The card in which a post is written, over the dimmed screen that opened it. */
export function ComposerFrame(props: ComposerFrameProps) {
  const { title, busy, footer, children } = props;
  useDesignRevision();
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  // An expanded card takes the window less the insets and its two margins of 10: with a height of
  // 800 and insets of 40 and 20 that is 720. A collapsed one fits its content, which may reach 52
  // percent of the window, here 416.
  const { height } = useWindowDimensions();
  // Collapsed, the content decides the card's height; expanded, the card's height is set and the
  // content fills what header and footer leave.
  const [expanded, setExpanded] = useState(false);
  const requestClose = useCloseRequest(props);

  const round = [styles.round, well(theme)];
  return (
    <Overlay aria-label={title} onClose={requestClose}>
      <KeyboardAvoider free={insets.bottom} style={styles.screen}>
        <Tap extra onPress={requestClose} style={styles.scrim} />
        <View
          style={[
            styles.card,
            { marginTop: insets.top + 10, marginBottom: insets.bottom + 10 },
            { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') },
            expanded && { height: height - insets.top - insets.bottom - 20 },
          ]}
        >
          <View style={[styles.handle, { backgroundColor: theme.alpha('fg3', 0.5) }]} />
          <View style={styles.header}>
            <Tap
              role="button"
              label="Close composer"
              disabled={busy}
              onPress={requestClose}
              margin={5}
              style={round}
            >
              <Glyph name="close" size={16} color={theme.token(busy ? 'fg3' : 'fg')} />
            </Tap>
            <Text role="heading" size={17} weight="bold" tone="fg" numberOfLines={1} style={styles.title}>
              {title}
            </Text>
            <Tap
              role="button"
              label={expanded ? 'Collapse editor' : 'Expand editor'}
              onPress={() => setExpanded(!expanded)}
              margin={5}
              style={round}
            >
              <Icon
                name={expanded ? 'contract-outline' : 'expand-outline'}
                size={17}
                color={theme.token('fg')}
              />
            </Tap>
          </View>
          <View style={expanded ? styles.filling : [styles.fitting, { maxHeight: height * 0.52 }]}>
            {children}
          </View>
          <StaysPut>{footer}</StaysPut>
        </View>
      </KeyboardAvoider>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  scrim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.42)' },
  // Nothing is cut off at its edges: the menu of tools may stand higher than a low card.
  card: { flexShrink: 1, marginHorizontal: 8, borderRadius: 28, borderWidth: 1 },
  handle: { alignSelf: 'center', width: 36, height: 5, marginTop: 7, borderRadius: 3 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 12, paddingVertical: 6 },
  round: { width: 34, height: 34, borderRadius: 17, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, textAlign: 'center' },
  filling: { flex: 1 },
  fitting: { flexShrink: 1 },
});
