import { ScrollView, StyleSheet } from 'react-native';
import { PlainText } from '../controls/PlainText';
import { useZuiTheme } from '../theme';

/** What was being written where it cannot be sent any more, for its writer to copy: nobody can select a `Text`. */
export function WordsToCopy({ children }: { children: string }) {
  const { token } = useZuiTheme();
  if (children === '') return null;
  return (
    <ScrollView style={styles.box}>
      <PlainText selectable style={{ fontSize: 16, color: token('fg') }}>
        {children}
      </PlainText>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  box: { flexGrow: 0, maxHeight: 160, marginHorizontal: 20, marginVertical: 12 },
});
