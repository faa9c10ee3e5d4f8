/*
 * Renders one line of text and nothing else, without state.
 */
import { Text } from 'react-native';

export default function EmptyPage() {
  return <Text role="article">An empty page</Text>;
}
