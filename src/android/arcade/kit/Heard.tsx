import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';

/** What a board shows, for whoever hears it: clear letters behind it, which are said as they change and can be read again. */
export const Spoken = ({ text }: { text: string }) => (
  <Text aria-live="polite" numberOfLines={1} size={12} style={styles.clear}>
    {text}
  </Text>
);

/** What lies on a board, each thing with its words: `{ e4wp: 'White pawn e4' }`. */
export type Things = Record<string, string>;

interface HeardProps {
  things: Things;
  /** What came last before the board was opened; without it all that lies there is said. */
  latest?: string[];
}

/** Says what has just come onto a board, all of it where a phone learns of several moves at once. */
export function Heard({ things, latest }: HeardProps) {
  const keys = Object.keys(things);
  const [known, setKnown] = useState({ keys, news: latest ?? keys });
  const news = keys.filter((key) => !known.keys.includes(key));
  if (news.length > 0) setKnown({ keys, news });
  // What has gone is news when it comes again.
  else if (keys.length < known.keys.length) setKnown({ ...known, keys });
  return <Spoken text={known.news.flatMap((key) => things[key] ?? []).join(', ')} />;
}

const styles = StyleSheet.create({
  clear: { position: 'absolute', top: 0, left: 0, right: 0, color: 'transparent', pointerEvents: 'none' },
});
