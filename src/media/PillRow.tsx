/*
 * Lays pills out in a horizontally scrolling row of buttons, handing each pill's own fields on to
 * its `Action`, where an unselected one is quiet.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { Action } from '@/design/controls/Action';

export interface Pill {
  /** English, looked up in the text catalogue. */
  label: string;
  selected?: boolean;
  onPress(): void;
}

/** More pills than the screen is wide. */
export function PillRow({ pills }: { pills: readonly Pill[] }) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.scroller}
      contentContainerStyle={styles.row}
    >
      {pills.map((pill, index) => (
        <Action key={index} quiet={!pill.selected} {...pill} />
      ))}
    </ScrollView>
  );
}

/**
 * A ScrollView grows and shrinks by default; with both turned off the row stays as high as its
 * pills.
 */
const styles = StyleSheet.create({ scroller: { flexGrow: 0, flexShrink: 0 }, row: { gap: 8 } });
