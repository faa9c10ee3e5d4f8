// Stands in for the router's view of its stack (see tools/web/libraries.cjs). That one brings headers, their
// animations and their measuring to the first page, and every screen here draws its own header.
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { outOfSight } from '../views/outOfSight';

interface Screen {
  options: { presentation?: string; contentStyle?: StyleProp<ViewStyle> };
  render(): ReactNode;
}

interface StackProps {
  state: { index: number; routes: { key: string }[] };
  descriptors: Record<string, Screen>;
}

/** Covered screens stay mounted, and show only through a transparent one right above them. */
export function NativeStackView({ state: { index, routes }, descriptors }: StackProps) {
  return (
    <View style={styles.stack}>
      {routes.map(({ key }, place) => {
        const { options, render } = descriptors[key];
        const above: Screen | undefined = descriptors[routes[place + 1]?.key];
        const shown = place === index || above?.options.presentation === 'transparentModal';
        return (
          <View
            key={key}
            aria-hidden={place !== index}
            style={[StyleSheet.absoluteFill, options.contentStyle, !shown && outOfSight]}
          >
            {render()}
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ stack: { flex: 1 } });
