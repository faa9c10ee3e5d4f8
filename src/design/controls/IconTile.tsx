/*
 * Draws an icon centred in a rounded square whose ground is the icon's own tint made translucent.
 */
import { View } from 'react-native';
import { zuiAlpha } from '../color';
import type { GlyphOf } from './Fab';

interface IconTileProps {
  icon: GlyphOf;
  tint: string;
  /** Of the ground, which has the icon's colour. */
  opacity: number;
  /**
   * Only these three are read, so a row or a sheet can hand over its whole metrics.
   */
  metrics: { tileSize: number; tileRadius: number; iconSize: number };
}

export const IconTile = ({ icon, tint, opacity, metrics: m }: IconTileProps) => (
  <View
    style={{
      width: m.tileSize,
      height: m.tileSize,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: m.tileRadius,
      backgroundColor: zuiAlpha(tint, opacity),
    }}
  >
    {icon(tint, m.iconSize)}
  </View>
);
