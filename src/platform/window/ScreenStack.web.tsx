// Stands in for the router's view of its stack (see tools/web/libraries.cjs). That one brings headers, their
// animations and their measuring to the first page, and every screen here draws its own header.
import { type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { outOfSight } from '../views/outOfSight';
import { useCovering } from './covering';
import { entrances } from './entrances';

interface Screen {
  options: { presentation?: string; contentStyle?: StyleProp<ViewStyle> };
  render(): ReactNode;
}

interface StackProps {
  state: { index: number; routes: { key: string }[] };
  descriptors: Record<string, Screen>;
}

interface FrameProps extends ViewProps {
  ref?: RefObject<View | null>;
  inFront: boolean;
}

/** Whoever goes back to a screen by keys or with a screen reader is where they had left it. */
function Frame({ inFront, ...props }: FrameProps) {
  const left = useRef<Element>(null);
  useLayoutEffect(() => {
    if (!inFront) return;
    const place = left.current as HTMLElement | null;
    // A field would bring up the keyboard.
    if (document.activeElement === document.body && !place?.matches('input, textarea'))
      place?.focus({ preventScroll: true });
    return () => {
      left.current = document.activeElement;
    };
  }, [inFront]);
  return <View aria-hidden={!inFront} {...props} />;
}

/** It fades in, and what shows beneath it is out of reach for as long as it stands. */
function TransparentFrame({ style, ...props }: FrameProps) {
  const screen = useRef<View>(null);
  useCovering(screen as unknown as RefObject<HTMLElement | null>);
  return <Frame ref={screen} {...props} style={[entrances.fade, style]} />;
}

const isTransparent = (screen?: Screen) => screen?.options.presentation === 'transparentModal';

/** Covered screens stay mounted, and show only through a transparent one right above them. */
export function NativeStackView({ state: { index, routes }, descriptors }: StackProps) {
  return (
    <View style={styles.stack}>
      {routes.map(({ key }, place) => {
        const { options, render } = descriptors[key];
        const shown = place === index || isTransparent(descriptors[routes[place + 1]?.key]);
        const Shape = isTransparent(descriptors[key]) ? TransparentFrame : Frame;
        return (
          <Shape
            key={key}
            inFront={place === index}
            style={[StyleSheet.absoluteFill, options.contentStyle, !shown && outOfSight]}
          >
            {render()}
          </Shape>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ stack: { flex: 1 } });
