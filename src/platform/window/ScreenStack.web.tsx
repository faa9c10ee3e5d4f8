// Stands in for the router's view of its stack (see tools/web/libraries.cjs). That one brings headers, their
// animations and their measuring to the first page, and every screen here draws its own header.
import { type ReactNode, type RefObject, useRef } from 'react';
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

/** It fades in, and what shows beneath it is out of reach for as long as it stands. */
function TransparentScreen({ style, ...props }: ViewProps) {
  const screen = useRef<View>(null);
  useCovering(screen as unknown as RefObject<HTMLElement | null>);
  return <View ref={screen} {...props} style={[entrances.fade, style]} />;
}

const isTransparent = (screen?: Screen) => screen?.options.presentation === 'transparentModal';

/** Covered screens stay mounted, and show only through a transparent one right above them. */
export function NativeStackView({ state: { index, routes }, descriptors }: StackProps) {
  return (
    <View style={styles.stack}>
      {routes.map(({ key }, place) => {
        const { options, render } = descriptors[key];
        const shown = place === index || isTransparent(descriptors[routes[place + 1]?.key]);
        const Frame = isTransparent(descriptors[key]) ? TransparentScreen : View;
        return (
          <Frame
            key={key}
            aria-hidden={place !== index}
            style={[StyleSheet.absoluteFill, options.contentStyle, !shown && outOfSight]}
          >
            {render()}
          </Frame>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ stack: { flex: 1 } });
