import { StyleSheet, View } from 'react-native';
import { Text, type TextProps } from '@/design/Text';

const DOT = 14;

/** A line of facts, such as "2024 · Ended". Where it breaks there is no dot. */
export const Facts = ({ children, style, ...text }: TextProps & { children: string }) => (
  <View style={styles.frame}>
    <View style={styles.facts}>
      {children.split(' · ').map((fact) => (
        <View key={fact} style={styles.fact}>
          <Text aria-hidden {...text} style={[style, styles.dot]}>
            ·
          </Text>
          <Text {...text} style={[style, styles.words]}>
            {fact}
          </Text>
        </View>
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  // Each fact brings the dot before it, and those that begin a line stand outside.
  frame: { overflow: 'hidden' },
  facts: { flexDirection: 'row', flexWrap: 'wrap', marginLeft: -DOT },
  fact: { flexDirection: 'row', maxWidth: '100%' },
  dot: { width: DOT, textAlign: 'center' },
  words: { flexShrink: 1, textAlign: 'left' },
});
