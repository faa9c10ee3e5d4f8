/*
 * Shows one entry per scoring unit, then a line with the rules, the target score and the tiles
 * left in the boneyard. A unit is a team in team mode and otherwise an active seat, and that one
 * number picks both the name and the score. All figures come straight from the table's state, so
 * nothing is kept or computed between renders.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Phrase } from '../../cards/lines';
import { type ArcadeRoom, seatName } from '../../table/room';
import { useArcadeCopy } from '../../ui';
import type { DominoesView } from '../view';

/** The score of each player or team, and what they play for. */
export function Scores({ table }: { table: ArcadeRoom<DominoesView> }) {
  const { copy } = useArcadeCopy();
  // `scores` is keyed by unit but `handCounts` by seat, so tile counts are left out in team mode,
  // where unit 1 means a team and not seat 1.
  const { teamMode, activeSeats, scores, handCounts, mode, targetScore, poolCount } = table.state;
  const teams = [copy('Team A', 'الفريق أ'), copy('Team B', 'الفريق ب')];
  const rules = mode === 'all_fives' ? copy('American', 'أمريكي') : copy('Regular', 'عادي');
  return (
    <>
      <View style={styles.units}>
        {(teamMode ? [0, 1] : activeSeats).map((unit) => (
          <Phrase key={unit}>
            <Text numberOfLines={1} size={13} tone="quiet" style={styles.name}>
              {teamMode ? teams[unit] : seatName(table, unit)}
            </Text>
            {/* Set apart, or "Bot 1" with no points would read as "Bot 10". */}
            <Text size={16} weight="bold" tone="fg">
              {String(scores[unit] ?? 0)}
            </Text>
            {!teamMode && (
              <>
                <Text size={13} tone="quiet">
                  ·
                </Text>
                <Text size={13} tone="quiet">
                  {`▮${handCounts[unit] ?? 0}`}
                </Text>
              </>
            )}
          </Phrase>
        ))}
      </View>
      <Text size={12} tone="quiet" style={styles.centered}>
        {copy(
          '{rules} · to {targetScore} · boneyard {poolCount}',
          '{rules} · لين {targetScore} · السحب {poolCount}',
          { rules, targetScore, poolCount },
        )}
      </Text>
    </>
  );
}

/**
 * The name is held to 96 wide on one line, so a long one is cut short and its score stays beside
 * it.
 */
const styles = StyleSheet.create({
  units: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 14 },
  name: { maxWidth: 96 },
  centered: { textAlign: 'center' },
});
