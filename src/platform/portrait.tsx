/*
 * Draws a rounded-square portrait as one SVG. The ground fills the outline, the picture covers it
 * cropped to the same outline, and the line is stroked last, over both. The SVG is positioned
 * absolutely, so it takes no room from the children, which the outer view centres on top, also
 * over a picture.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { ClipPath, Defs, Image, LinearGradient, Path, Stop, Svg } from 'react-native-svg';
import { squirclePath } from '@/design/controls/squircle';
import type { PortraitProps } from './portraitTypes';

/** A picture in the app's own rounded square, with a line around it. */
export function Portrait({ label, size, curve, picture, ground, line, children }: PortraitProps) {
  // Unique to each mounted portrait, so that its clip and gradient references name its own
  // definitions.
  const id = useId();
  const outline = squirclePath(size, size, curve);
  // A stroke straddles its path: size 100, inset 2 and width 4 give a side of 96, moved in by 2,
  // and paint the outer 4.
  const lineSide = size - 2 * line.inset;
  return (
    <View accessible role="img" aria-label={label} style={[styles.portrait, { width: size, height: size }]}>
      <Svg width={size} height={size} style={styles.drawing}>
        <Defs>
          <ClipPath id={`${id}clip`}>
            <Path d={outline} />
          </ClipPath>
          {typeof ground !== 'string' && (
            <LinearGradient id={`${id}ground`} x1="0" y1="0" x2="0" y2="1">
              <Stop offset="0" stopColor={ground[0]} />
              <Stop offset="1" stopColor={ground[1]} />
            </LinearGradient>
          )}
        </Defs>
        <Path d={outline} fill={typeof ground === 'string' ? ground : `url(#${id}ground)`} />
        {picture && (
          <Image
            href={picture}
            width={size}
            height={size}
            preserveAspectRatio="xMidYMid slice"
            clipPath={`url(#${id}clip)`}
          />
        )}
        {line.width > 0 && (
          <Path
            d={squirclePath(lineSide, lineSide, curve)}
            transform={`translate(${line.inset} ${line.inset})`}
            fill="none"
            stroke={line.color}
            strokeWidth={line.width}
          />
        )}
      </Svg>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  portrait: { alignItems: 'center', justifyContent: 'center' },
  drawing: { position: 'absolute' },
});
