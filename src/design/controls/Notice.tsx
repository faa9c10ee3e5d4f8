import { StyleSheet, View } from 'react-native';
import { Text } from '../Text';
import { Action } from './Action';

export interface NoticeProps {
  /** Already in the reader's language. */
  message: string;
  retry?: () => unknown;
  /** Whether a screen reader keeps its changes to itself. */
  isSilent?: boolean;
}

/** A message in place of content that is missing, with a way to try again where there is one. */
export function Notice({ message, retry, isSilent = false }: NoticeProps) {
  return (
    <View style={styles.column}>
      <Text accessibilityLiveRegion={isSilent ? 'none' : 'polite'} size={15} tone="fg" style={styles.message}>
        {message}
      </Text>
      {retry && <Action label="Try again" onPress={retry} />}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { padding: 24, gap: 16, alignItems: 'center' },
  message: { textAlign: 'center' },
});
