import { useRef } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import type { Point } from '@/platform/geometryTypes';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import { Picture } from '@/platform/pictures/picture';
import { OWN_GESTURES, spreadOf, TAKES_TOUCHES, touchOf } from '@/platform/touch/touches';
import type { Look } from './useLook';

/** The photo in its look; a swipe sideways goes to the next one. */
export function LookedPhoto({ look }: { look: Look }) {
  const start = useRef<Point | null>(null);

  function release(event: GestureResponderEvent) {
    const [down, up] = [start.current, touchOf(event)];
    if (!down || Math.abs(up.x - down.x) <= 64 || Math.abs(up.y - down.y) >= 42) return;
    look.choose(look.index + (up.x < down.x ? 1 : -1));
  }

  return (
    <>
      <Picture uncached uri={look.image} onLoad={look.onLoad} onError={look.onError} style={styles.photo} />
      <View
        {...TAKES_TOUCHES}
        onResponderStart={(event) => {
          // The way back to the tools, which are out of sight while a caption is typed.
          dismissKeyboard();
          start.current = spreadOf(event) === null ? touchOf(event) : null;
        }}
        onResponderRelease={release}
        style={[StyleSheet.absoluteFill, OWN_GESTURES]}
      />
    </>
  );
}

const styles = StyleSheet.create({
  photo: { position: 'absolute', width: '100%', height: '100%' },
});
