/*
 * Draws one gem as a coloured tile with an icon, placed on the board by its cell number. It holds
 * no state of its own: kind and special choose the look, while bursting and outline lie on top.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Lively, useMotion } from '../../ui';
import { COLS, type Gem, type Special } from './board';

const KINDS: readonly (readonly [color: string, icon: IconName])[] = [
  ['#E5484D', 'heart'],
  ['#3B82F6', 'water'],
  ['#2F9E6B', 'leaf'],
  ['#E9A100', 'star'],
  ['#8A5CFF', 'moon'],
  ['#22A6B3', 'snow'],
];
/**
 * Used for kind -1, which finds no entry in KINDS.
 */
const COLOR_BOMB = ['#17171A', 'aperture'] as const;

/**
 * Specials without an entry here show the icon that comes with their colour.
 */
const SPECIAL_ICONS: Partial<Record<Special, IconName>> = {
  row: 'swap-horizontal',
  column: 'swap-vertical',
  bomb: 'radio-button-on',
};

export interface GemViewProps {
  gem: Gem;
  cell: number;
  size: number;
  bursting: boolean;
  /** The colour of its outline. */
  outline: string | undefined;
}

export const GemView = memo(function GemView({ gem, cell, size, bursting, outline }: GemViewProps) {
  const { deal, burst, slide } = useMotion();
  const [color, icon] = KINDS[gem.kind] ?? COLOR_BOMB;
  // Cell 19 at size 45 lies in column 3 of row 2: left 135, top 90.
  const place = {
    left: (cell % COLS) * size,
    top: Math.floor(cell / COLS) * size,
    width: size,
    height: size,
  };
  // The board keys gems by id, so a fallen gem is the same component with a new place, and layout
  // can animate the way.
  return (
    <Lively entering={deal} exiting={burst} layout={slide} style={[styles.cell, place]}>
      <View
        style={[
          styles.gem,
          { backgroundColor: color },
          bursting && styles.bursting,
          !!outline && { borderWidth: 3, borderColor: outline },
        ]}
      >
        <Icon name={SPECIAL_ICONS[gem.special] ?? icon} size={size / 2} color="#FFFFFF" />
      </View>
    </Lively>
  );
});

const styles = StyleSheet.create({
  cell: { position: 'absolute', padding: 2 },
  gem: { flex: 1, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  bursting: { opacity: 0.3 },
});
