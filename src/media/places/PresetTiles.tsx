/*
 * Offers the fixed presets as a run of icon tiles, marks the chosen one and hands its name and key
 * to the caller.
 */
import { StyleSheet } from 'react-native';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Glyph } from '@/design/icons/Glyph';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { PlacePresets } from './placeTypes';

/**
 * Each key serves three ends: it looks up the person's own name, names the glyph and goes back to
 * the caller as `presetKey`. The pair beside it is the label, English first.
 */
const PRESETS = [
  ['home', ['Home', 'البيت']],
  ['work', ['Work', 'الدوام']],
  ['gym', ['Gym', 'النادي']],
] as const;

interface PresetTilesProps {
  names: PlacePresets['presets'];
  preset?: string;
  disabled?: boolean;
  onChoose(place: string, presetKey: string): void;
}

/** Home, work and the gym: places that are named without telling where they are. */
export function PresetTiles({ names, preset, disabled, onChoose }: PresetTilesProps) {
  const theme = useZuiTheme();
  const { pick } = useCopy();
  // Gives a bare array, so the parent lays the tiles out. A blank name counts as none: with
  // `names.gym` at two spaces, a tap on that tile sends the picked label, "Gym" in English, and
  // the key "gym".
  return PRESETS.map(([key, label]) => (
    <Tap
      key={key}
      role="button"
      label={pick(label)}
      selected={key === preset}
      disabled={disabled}
      onPress={() => onChoose(names?.[key]?.trim() || pick(label), key)}
      style={[styles.tile, well(theme)]}
    >
      <Glyph name={key} size={20} color={theme.token(key === preset ? 'accent-ink' : 'fg2')} />
    </Tap>
  ));
}

const styles = StyleSheet.create({
  tile: { width: 42, height: 42, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
});
