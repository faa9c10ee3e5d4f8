import { useCallback, useEffect, useId, useMemo, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  processColor,
  StyleSheet,
  View,
} from 'react-native';
import { request } from '@/core/api';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useCalls } from '@/core/wanted';
import { useDesignRevision } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { whileDragged } from '@/platform/touch/whileDragged';
import { ClipPath, Defs, Path, G as Shapes, Svg } from '@/platform/views/svg';
import { G } from '../geometry';
import { createEndPull, type EndNote, type EndNoteAnswer } from './endPull';
import { FLOURISH_ART } from './flourishArt';

export type { EndNote } from './endPull';

/** A finger travels further than the list follows. */
const pullNeeded = (travel: number) => (travel + 30) / 0.8;

/** Where the finger's way is not told, it has pulled far enough once it has dragged at the end for so long. */
const DRAGGED_MS = 400;

/** A finger's place on the screen; the browser tells it only within its list of touches. */
const fingerY = ({ nativeEvent }: GestureResponderEvent) => (nativeEvent.touches?.[0] ?? nativeEvent).pageY;

/**
 * Hides a note below the end of a list: it shows only while the finger keeps pulling past the end. Without a
 * viewer it is off. `travel` is the height of the room below the list's end.
 */
export function useHiddenEndNote(viewerId: string | null | undefined, travel: number, fixedNote?: EndNote) {
  const [shown, setShown] = useState(false);
  const [fetched, setFetched] = useState<{ viewerId: string; value?: EndNote | null }>();
  const [pull] = useState(createEndPull);
  const calls = useCalls();
  /** The viewer whose note is here or on its way. */
  const asked = useRef<string>(undefined);
  const given = fixedNote && `${fixedNote.main}\n${fixedNote.sub}`;

  const fetchNote = useCallback(async () => {
    if (!viewerId || given !== undefined || asked.current === viewerId) return;
    asked.current = viewerId;
    const wanted = calls.begin();
    try {
      const answer = await request<EndNoteAnswer>('/api/mobile/end-notes/encouragement', { method: 'POST' });
      if (wanted()) setFetched({ viewerId, value: answer?.note });
    } catch {
      // The next pull asks again.
      if (wanted()) asked.current = undefined;
    }
  }, [viewerId, given, calls]);
  useEffect(() => {
    fetchNote();
    return () => {
      calls.drop();
      asked.current = undefined;
    };
  }, [fetchNote, calls]);

  const dragging = useRef(false);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hide = useCallback(() => {
    clearTimeout(waiting.current);
    dragging.current = false;
    pull.reset();
    setShown(false);
  }, [pull]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a pull does not outlive what it was begun for.
  useEffect(() => hide, [hide, viewerId, travel, given]);
  useFocusEffect(useCallback(() => hide, [hide]));

  const events = useMemo(() => {
    const reveal = () => {
      setShown(true);
      fetchNote();
    };
    const watchDrag = () => {
      clearTimeout(waiting.current);
      if (!viewerId || !dragging.current) return;
      if (pull.isAtEnd()) waiting.current = setTimeout(reveal, DRAGGED_MS);
      else setShown(false);
    };
    const drag = () => {
      dragging.current = true;
      watchDrag();
    };
    return {
      ...whileDragged(drag, hide),
      scrollEventThrottle: 16,
      onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        const { contentSize, layoutMeasurement, contentOffset } = nativeEvent;
        if (pull.scrolled(contentSize.height - layoutMeasurement.height - contentOffset.y)) setShown(false);
        watchDrag();
      },
      onTouchMove(event: GestureResponderEvent) {
        if (!viewerId) return;
        const pulled = pull.moved(fingerY(event));
        if (pulled === 0) setShown(false);
        if (pulled >= pullNeeded(travel)) reveal();
      },
      onTouchEnd: hide,
      onTouchCancel: hide,
    };
  }, [pull, hide, viewerId, travel, fetchNote]);
  const value = fixedNote ?? (fetched?.viewerId === viewerId ? fetched?.value : undefined);
  return { note: (shown && viewerId && value) || undefined, events };
}

export interface HiddenEndNoteProps {
  note?: EndNote;
  /** From the screen's lower edge. */
  bottom: number;
}

export function HiddenEndNote({ note, bottom }: HiddenEndNoteProps) {
  const theme = useZuiTheme();
  if (!note) return null;
  const ink = { color: theme.token('fg3'), textShadowColor: theme.token('bg3') };
  return (
    <View style={[styles.note, { bottom }]}>
      <Text size={15} weight="bold" style={[styles.line, ink]}>
        {note.main}
      </Text>
      <Text size={13} weight="semibold" style={[styles.line, ink]}>
        {note.sub}
      </Text>
    </View>
  );
}

const WIDTH = 116;
const HEIGHT = 46;

/** A colour that cannot be read counts as dark. */
function isLight(color: string): boolean {
  const argb = processColor(color);
  if (typeof argb !== 'number') return false;
  const [red, green, blue] = [argb >>> 16, argb >>> 8, argb].map((channel) => channel & 255);
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > 128;
}

/** Closes a complete list: a line, and an ornament pressed into the background. */
export function TimelineEndFlourish() {
  useDesignRevision();
  const theme = useZuiTheme();
  const clip = useId();
  const light = isLight(theme.token('bg'));
  const { viewBox, path } = FLOURISH_ART;
  return (
    <View
      aria-hidden
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
      style={styles.flourish}
    >
      <View style={[styles.divider, { height: G.dividerHeight, backgroundColor: theme.token('border2') }]} />
      <Svg width={WIDTH} height={HEIGHT} viewBox={viewBox} style={styles.ornament}>
        <Defs>
          <ClipPath id={clip}>
            <Path d={path} />
          </ClipPath>
        </Defs>
        <Path d={path} transform="translate(3.7 5.4)" fill="#fff" fillOpacity={light ? 0.9 : 0.13} />
        <Path d={path} fill="#000" fillOpacity={light ? 0.06 : 0.28} />
        <Shapes clipPath={`url(#${clip})`}>
          <Path
            d={path}
            transform="translate(3.4 4.8)"
            fill="none"
            stroke="#000"
            strokeWidth={9.5}
            strokeOpacity={light ? 0.32 : 0.9}
          />
        </Shapes>
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  note: { position: 'absolute', left: 20, right: 20, gap: 4, alignItems: 'center', pointerEvents: 'none' },
  line: { textAlign: 'center', textShadowOffset: { width: 0, height: 1 }, textShadowRadius: 1 },
  flourish: { width: '100%', alignItems: 'center', paddingBottom: 10, pointerEvents: 'none' },
  divider: { width: '100%', marginBottom: 30 },
  ornament: { overflow: 'visible' },
});
