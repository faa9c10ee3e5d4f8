/*
 * Renders rules as a dialog: each section becomes a bold heading with its quieter paragraphs
 * beneath. The title arrives as ready text, while headings and paragraphs arrive as language pairs
 * that are resolved here on render.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Dialog, useArcadeCopy } from '../ui';
import type { RulesSection } from './tableRules';

/**
 * The caller owns the open state. RulesButton mounts the dialog only while its own flag is true,
 * so nothing in here hides it.
 */
interface RulesDialogProps {
  /**
   * Already in the reader's language, unlike the sections: RulesButton passes the result of
   * copy('Rules', …), not a pair.
   */
  title: string;
  /**
   * Drawn in array order. An empty array still gives a dialog, with its title and no body.
   */
  sections: RulesSection[];
  /** Of the sections' titles. */
  tone?: 'fg' | 'accent';
  /**
   * Has to make the parent stop rendering the dialog; RulesButton does it by setting its flag back
   * to false.
   */
  close(): void;
}

/**
 * The destructuring in the map splits each tuple: its first pair is the heading and the rest are
 * paragraphs, so a section of one pair shows a heading alone. The tone falls back to 'fg' and
 * reaches headings only, as paragraphs are fixed to 'quiet'.
 */
export function RulesDialog({ title, sections, tone = 'fg', close }: RulesDialogProps) {
  // A hook, so it stays at the top level of the component, ahead of any condition or loop; the
  // maps below only call the function it returns.
  const { pick } = useArcadeCopy();
  // Keys are the English halves of the pairs, so they stay the same when the language changes. Two
  // sections with the same English heading, or two paragraphs in one section with the same English
  // text, would collide.
  return (
    <Dialog title={title} close={close}>
      {sections.map(([heading, ...paragraphs]) => (
        <View key={heading[0]} style={styles.section}>
          <Text size={15} weight="bold" tone={tone}>
            {pick(heading)}
          </Text>
          {paragraphs.map((paragraph) => (
            <Text key={paragraph[0]} size={14} tone="quiet">
              {pick(paragraph)}
            </Text>
          ))}
        </View>
      ))}
    </Dialog>
  );
}

/**
 * Spaces a heading from its paragraphs, and those from each other; the gap between one section and
 * the next isn't set here.
 */
const styles = StyleSheet.create({ section: { gap: 4 } });
