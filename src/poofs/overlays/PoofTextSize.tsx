import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { adjustedBy } from '@/platform/touch/surface';
import { OWN_GESTURES, TAKES_TOUCHES } from '@/platform/touch/touches';
import { TEXT_SIZES, textSizeWithin } from './overlays';

const HEIGHT = 134;
const THUMB = 16;
const { min, max } = TEXT_SIZES;

interface PoofTextSizeProps {
  value: number;
  label: string;
  onChange(value: number): void;
  /** The finger or the mouse has let go. */
  onRelease(): void;
}

/** An upright slider: large at the top. It stands in the room that keyboard and tools leave, so that it covers neither. */
export function PoofTextSize({ value, label, onChange, onRelease }: PoofTextSizeProps) {
  const slide = ({ nativeEvent }: GestureResponderEvent) =>
    onChange(textSizeWithin(max - (nativeEvent.locationY / HEIGHT) * (max - min)));
  return (
    <View
      {...TAKES_TOUCHES}
      {...adjustedBy((step) => onChange(textSizeWithin(value + step)))}
      role="slider"
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      onResponderGrant={slide}
      onResponderMove={slide}
      onResponderRelease={(event) => {
        // A browser would follow a tap with a click, which takes the focus here.
        event.preventDefault();
        onRelease();
      }}
      style={[styles.box, OWN_GESTURES]}
    >
      <View style={styles.track} />
      <View style={[styles.thumb, { top: ((HEIGHT - THUMB) * (max - value)) / (max - min) }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  // A touch is measured from the view that it hit, which must never be the thumb.
  box: {
    position: 'absolute',
    left: 0,
    top: '28%',
    width: 44,
    height: HEIGHT,
    alignItems: 'center',
    pointerEvents: 'box-only',
  },
  track: { width: 3, height: HEIGHT, borderRadius: 2, backgroundColor: '#FFFFFF66' },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: '#FFFFFF',
  },
});
