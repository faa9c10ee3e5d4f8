/*
 * Turns a list of entries into a titled sheet with a scrolling column of quiet buttons.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { Action, type ActionProps } from '@/design/controls/Action';
import { ZuiSheet } from '@/design/controls/Sheet';

export type SheetEntry = Pick<ActionProps, 'label' | 'onPress' | 'disabled'>;

export interface ActionSheetProps {
  title: string;
  /**
   * Each label doubles as the React key, so no two entries in one list may share it.
   */
  entries: SheetEntry[];
  /**
   * Choosing an entry does not call this; an onPress that is to end the sheet closes it itself.
   */
  onDismiss(): void;
}

/** A sheet of things to do, one under another. */
export const ActionSheet = ({ title, entries, onDismiss }: ActionSheetProps) => (
  <ZuiSheet visible title={title} onDismiss={onDismiss}>
    <ScrollView contentContainerStyle={styles.entries}>
      {entries.map((entry) => (
        <Action key={entry.label} quiet {...entry} />
      ))}
    </ScrollView>
  </ZuiSheet>
);

const styles = StyleSheet.create({ entries: { gap: 8 } });
