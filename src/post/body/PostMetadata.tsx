import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { Box } from '@/platform/views/box';

export interface PostMetadataProps {
  text: string;
  voteControl?: ReactNode;
  /** Stands at the end of the line. */
  children?: ReactNode;
}

/** The small line under a post or comment. */
export const PostMetadata = ({ text, voteControl, children }: PostMetadataProps) => (
  <Box style={styles.line}>
    <Text size={12} tone="quiet" style={styles.text}>
      {text}
    </Text>
    {voteControl}
    {children}
  </Box>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  // The line begins with an English age, whichever language its place is in.
  text: { flexShrink: 1, writingDirection: 'ltr' },
});
