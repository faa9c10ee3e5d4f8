import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useArcadeCopy } from '../../ui';
import { Mini } from './pieces';
import type { StackState } from './rules';

const WIDTH = 64;
/** Beside a lower well the counts stand next to the pieces, or they would push the buttons off the page. */
const ONE_COLUMN_FROM = 280;

export interface SideColumnProps extends Pick<StackState, 'next' | 'held' | 'lines' | 'level'> {
  /** The well's. */
  height: number;
}

export const SideColumn = memo(function SideColumn({ next, held, lines, level, height }: SideColumnProps) {
  const { copy } = useArcadeCopy();
  return (
    <View style={[styles.side, height < ONE_COLUMN_FROM && styles.sideBySide]}>
      <View style={styles.column}>
        <Caption text={copy('Next', 'التالي')} />
        {next.map((kind, i) => (
          <Mini key={i} kind={kind} />
        ))}
        <Caption text={copy('Hold', 'محفوظ')} />
        <Mini kind={held} />
      </View>
      <View style={styles.column}>
        <Caption text={copy('Lines', 'الخطوط')} />
        <Count value={lines} />
        <Caption text={copy('Level', 'المستوى')} />
        <Count value={level} />
      </View>
    </View>
  );
});

const Caption = ({ text }: { text: string }) => (
  <Text size={11} weight="bold" tone="quiet" style={styles.caption}>
    {text}
  </Text>
);

const Count = ({ value }: { value: number }) => (
  <Text size={18} weight="bold" tone="fg" style={styles.count}>
    {value}
  </Text>
);

const styles = StyleSheet.create({
  side: { gap: 8 },
  // In a narrow window there is room for one beside the well.
  sideBySide: { flexDirection: 'row', flexWrap: 'wrap', flexShrink: 1, gap: 0 },
  column: { width: WIDTH, alignItems: 'center', gap: 8 },
  caption: { lineHeight: 15 },
  count: { lineHeight: 22 },
});
