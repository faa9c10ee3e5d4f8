/*
 * Lays out the figures of a hand as a table with a label on the left and one column for each team.
 * The viewer's team is put first in the rows, while the heads are drawn in the order given.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { otherTeam, type Team, type TeamPair } from '../seats';
import { useInk, usePanel } from '../ui';

interface RecapTableProps {
  /** Its column comes first. */
  myTeam: Team;
  /**
   * The caller must put the viewer's team first here, or the heads will stand over the wrong
   * figures. The labels serve as keys and so must differ.
   */
  heads: { label: string; color: string }[];
  /**
   * Values are looked up by team, so they need no reordering. With the sign, 16 reads "+16".
   */
  rows: { label: string; values: TeamPair; sign?: '+'; large?: boolean }[];
  columnWidth: number;
}

/** The figures of a hand, side against side. */
export function RecapTable({ myTeam, heads, rows, columnWidth }: RecapTableProps) {
  const { token } = useZuiTheme();
  const ink = useInk();
  // Heads and figures share this width, and rows are packed to the right, so the columns line up
  // although the head row has no label.
  const cell = { width: columnWidth, textAlign: 'center' } as const;
  return (
    <View style={[styles.table, usePanel()]}>
      <View style={styles.row}>
        {heads.map(({ label, color }) => (
          <Text key={label} size={13} weight="bold" style={[cell, { color: ink(color) }]}>
            {label}
          </Text>
        ))}
      </View>
      {rows.map(({ label, values, sign = '', large }) => (
        <View
          key={label}
          accessible
          style={[styles.row, { borderTopWidth: 1, borderColor: token('border') }]}
        >
          <Text
            size={13}
            weight={large ? 'bold' : 'regular'}
            tone={large ? 'fg' : 'quiet'}
            style={styles.label}
          >
            {label}
          </Text>
          {[myTeam, otherTeam(myTeam)].map((team) => (
            <Text key={team} size={large ? 18 : 14} weight="bold" tone="fg" style={cell}>
              {`${sign}${values[team]}`}
            </Text>
          ))}
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  table: { borderRadius: 14, paddingHorizontal: 12 },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', minHeight: 38 },
  label: { flex: 1, textAlign: 'left' },
});
