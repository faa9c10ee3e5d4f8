import { type ReactNode, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type Role,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OverNotices } from '@/core/notices/TopStack';
import { useCoversApp } from '@/core/shell/covers';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { Keyframes } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { answersTap, TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Layer } from '@/platform/window/Layer';
import { Overlay } from '@/platform/window/Overlay';
import { zuiMotion } from '../tokens';

/** The ground of what lies dark over the whole app, such as a viewer, also while its code is on its way. */
export const DARK_GROUND = '#060609';

export interface CoverProps {
  /**
   * A `sheet` rises from the lower edge; its content scrolls under the system's bar there and ends above it. A `card`
   * appears in the middle. What is `full` takes the whole screen.
   */
  form: 'sheet' | 'card' | 'full';
  /** What a screen reader says as it opens, in the reader's language. */
  label?: string;
  /** The back button, Escape and, with `beside`, a tap beside the panel. */
  onClose(): void;
  /** Closes it whole for a tapped notification, where the back button only undoes a step. */
  onLeave?(): void;
  /** The name of the area beside the panel; true where a button of the panel closes it for screen readers. */
  beside?: string | true;
  /** How black the screen behind turns, from 0 to 1. */
  dim?: number;
  /** The least room between a card and the edges of the screen. */
  margin?: number;
  /** Of a full one that draws under the system's bars too. */
  edgeless?: boolean;
  /** The keyboard may cover its lower part, where it would else be squeezed. */
  underKeyboard?: boolean;
  /** How a full one comes. */
  entrance?: 'none' | 'fade' | 'slide';
  /** Comes without motion, whatever the device says. */
  still?: boolean;
  /** May show protected photos, and so stays out of screenshots and recordings. */
  guarded?: boolean;
  /** For a route that is itself the cover: lies over that screen alone. */
  inScreen?: boolean;
  /** Of the panel, like its style. */
  role?: Role;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The one frame for what lies over a screen. It shows for as long as it is drawn, and solo games rest meanwhile. */
export function Cover({ inScreen, ...cover }: CoverProps) {
  const { form, label, entrance = 'fade', guarded, onClose, onLeave = onClose } = cover;
  if (inScreen) {
    return (
      <Overlay aria-label={label} onClose={onClose} style={styles.above}>
        <Frame {...cover} />
      </Overlay>
    );
  }
  return (
    <Layer label={label} entrance={form === 'sheet' ? 'none' : entrance} guarded={guarded} onClose={onClose}>
      <AppCover onLeave={onLeave} />
      <OverNotices>
        <Frame {...cover} />
      </OverNotices>
    </Layer>
  );
}

function AppCover({ onLeave }: { onLeave(): void }) {
  useCoversApp(onLeave);
  return null;
}

/** How often a panel has changed its height by itself, which moves what is in it. */
function useMoves() {
  const [moves, setMoves] = useState(0);
  const shown = useRef<number>(undefined);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const height = Math.round(nativeEvent.layout.height);
    if (shown.current !== undefined && shown.current !== height && !answersTap())
      setMoves((held) => held + 1);
    shown.current = height;
  };
  return { moves, onLayout };
}

const RISING = [
  { at: 0, y: '100%' },
  { at: 1, y: 0 },
] as const;
const DARKENING = [
  { at: 0, opacity: 0 },
  { at: 1, opacity: 1 },
];
const SETTLING = [0.2, 0.8, 0.2, 1] as const;
/** A sheet leaves this much of the screen free above it. */
const ABOVE_SHEET = 24;

function Frame({ form, still, dim = 0, margin = 0, beside, label, role, style, ...cover }: CoverProps) {
  const Ground = cover.underKeyboard ? View : KeyboardAvoider;
  const { top, bottom, left, right } = useSafeAreaInsets();
  const reduced = useReduceMotion();
  const slides = form === 'sheet' && !still && !reduced;
  const motion = { duration: zuiMotion.overlay.durationMs, ease: SETTLING, running: slides };
  const { moves, onLayout } = useMoves();
  const panel = {
    role,
    'aria-label': role && label,
    onLayout: form === 'full' ? undefined : onLayout,
    // A list may come late, and a finger be on its way to what it moves.
    children: (
      <TapSubject moves value={`${moves}`}>
        {cover.children}
      </TapSubject>
    ),
  };
  return (
    <Ground style={styles.fill}>
      {form === 'full' && (
        <View
          {...panel}
          style={[
            styles.front,
            !cover.edgeless && {
              paddingTop: top,
              paddingBottom: bottom,
              paddingLeft: left,
              paddingRight: right,
            },
            style,
          ]}
        />
      )}
      {form === 'card' && (
        <View
          style={[
            styles.front,
            styles.middle,
            { paddingTop: top + margin, paddingBottom: bottom + margin, paddingHorizontal: margin },
          ]}
        >
          <View {...panel} style={[styles.panel, style]} />
        </View>
      )}
      {form === 'sheet' && (
        <View style={[styles.front, styles.below, { paddingTop: top + ABOVE_SHEET }]}>
          <Keyframes {...motion} frames={RISING} style={[styles.panel, styles.wide]}>
            <View {...panel} style={[styles.panel, style]} />
          </Keyframes>
        </View>
      )}
      {/* Behind the panel, but after it for keys and screen readers. */}
      {(dim > 0 || beside) && (
        <Keyframes {...motion} frames={DARKENING} style={StyleSheet.absoluteFill}>
          <Tap
            {...(typeof beside === 'string' ? { role: 'button', label: beside } : { extra: true })}
            disabled={!beside}
            onPress={cover.onClose}
            style={[styles.fill, { backgroundColor: `rgba(0, 0, 0, ${dim})` }]}
          />
        </Keyframes>
      )}
    </Ground>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  above: { zIndex: 20 },
  front: { flex: 1, zIndex: 1, pointerEvents: 'box-none' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  below: { alignItems: 'center', justifyContent: 'flex-end' },
  panel: { flexShrink: 1 },
  wide: { width: '100%' },
});
