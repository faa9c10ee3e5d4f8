/*
 * Keeps the chosen item of a sideways row in view. Layout events bring in the strip's width and
 * each item's place, which are held in refs because a new measurement needs a scroll and not a
 * render. One scroll function reads them: it glides when the choice changes and jumps when a
 * measurement arrives.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { type LayoutRectangle, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import { useLatest } from '@/core/latest';

interface ChoiceStripProps {
  /** An index into the children. */
  chosen: number;
  style: StyleProp<ViewStyle>;
  children: ReactNode[];
}

/** Choices in a row that scrolls sideways, and brings the chosen one to its middle. */
export function ChoiceStrip({ chosen, style, children }: ChoiceStripProps) {
  const strip = useRef<ScrollView>(null);
  const width = useRef(0);
  const places = useRef<LayoutRectangle[]>([]).current;

  const show = useLatest((animated: boolean) => {
    // With a strip 300 wide and a choice 48 wide at x 400, the target is 400 + (48 - 300) / 2 =
    // 274. A choice not yet measured has no place and nothing moves; its own layout event calls
    // this again.
    const place = places[chosen];
    if (place) strip.current?.scrollTo({ x: place.x + (place.width - width.current) / 2, animated });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice is shown
  useEffect(() => show(true), [show, chosen]);

  return (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      contentContainerStyle={style}
      onLayout={({ nativeEvent }) => {
        width.current = nativeEvent.layout.width;
        show(false);
      }}
    >
      {children.map((choice, index) => (
        <View
          key={index}
          onLayout={({ nativeEvent }) => {
            places[index] = nativeEvent.layout;
            if (index === chosen) show(false);
          }}
        >
          {choice}
        </View>
      ))}
    </ScrollView>
  );
}
