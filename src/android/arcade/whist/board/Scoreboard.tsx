/*
 * Draws the strip above the table: the viewer's team on the left, the other team on the right, and
 * the target score and hand number between them. Scoreboard picks the labels and tints, Side looks
 * up one team's figures in the shared state, and Book turns a trick count into bars. Nothing is
 * stored here, so each render follows the state it is given.
 */
import { StyleSheet, View } from 'react-native';
import { isFew } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Phrase } from '../../cards/lines';
import { otherTeam, type Team } from '../../seats';
import { TEAL, useArcadeCopy, useInk, usePanel } from '../../ui';
import { whistTeamOf } from '../cards';
import type { WhistView } from '../view';

/**
 * Sets both the number of bars and the point from which tricks count as extra. The spoken labels
 * in Book say "six" in words and do not follow this constant.
 */
const BOOK = 6;

/**
 * Recap takes the same props, so a change here reaches it too.
 */
export interface ScoreboardProps {
  state: WhistView;
  myTeam: Team;
  /**
   * When false, the teams are called by their letters, and myTeam merely decides which one stands
   * on the left.
   */
  seated: boolean;
}

export function Scoreboard({ state, myTeam, seated }: ScoreboardProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const ink = useInk();
  const { target, handNumber } = state;
  const teams = [copy('Team A', 'الفريق أ'), copy('Team B', 'الفريق ب')];
  const theirs = otherTeam(myTeam);
  return (
    <View style={[styles.board, usePanel()]}>
      <Side
        state={state}
        team={myTeam}
        label={seated ? copy('Us', 'حنا') : teams[myTeam]}
        tint={token('accent-ink')}
      />
      <View style={styles.middle}>
        <Text size={12} weight="bold" tone="quiet">
          {copy('To {target}', 'لين {target}', { target })}
        </Text>
        <Text size={11} tone="quiet">
          {copy('Hand {handNumber}', 'الجولة {handNumber}', { handNumber })}
        </Text>
      </View>
      <Side
        state={state}
        team={theirs}
        label={seated ? copy('Them', 'هم') : teams[theirs]}
        tint={ink(TEAL)}
      />
    </View>
  );
}

function Side({ state, team, label, tint }: { state: WhistView; team: Team; label: string; tint: string }) {
  const { copy } = useArcadeCopy();
  const { contract } = state;
  // Holds the contract's tricks for the team that bid it, and null or false for the other team or
  // without a contract. It is the full number bid, not what is still missing: a contract of 9
  // reads "Needs 9 tricks" even after four are won.
  const needs = contract && whistTeamOf(contract.seat) === team && contract.tricks;
  // The last line falls back to a non-breaking space, which keeps its height, so that both sides
  // stay level when just one has a contract. In Arabic the noun changes with the number, hence
  // isFew.
  return (
    <View style={styles.side}>
      <Phrase>
        <Text size={13} weight="bold" style={{ color: tint }}>
          {label}
        </Text>
        <Text size={22} weight="bold" tone="fg">
          {String(state.scores[team])}
        </Text>
      </Phrase>
      <Book tricks={state.tricksWon[team]} tint={tint} />
      <Text numberOfLines={1} size={10} tone="quiet">
        {needs
          ? copy('Needs {needs} tricks', isFew(needs) ? 'يبغى {needs} أكلات' : 'يبغى {needs} أكلة', { needs })
          : '\u00a0'}
      </Text>
    </View>
  );
}

/** The first six tricks fill the book; only those past it score. */
function Book({ tricks, tint }: { tricks: number; tint: string }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  // Strictly more than six: at exactly six the bars are full and the label still says BOOK. Four
  // tricks tint the bars 0 to 3; eight tint all six and show "+2".
  const past = tricks > BOOK;
  return (
    <View
      accessible
      role="img"
      aria-label={copy(
        tricks === 1 ? '{tricks} trick, book is six' : '{tricks} tricks, book is six',
        'الأكلات: {tricks}، الأساس ستة',
        { tricks },
      )}
      style={styles.book}
    >
      {Array.from({ length: BOOK }, (_, index) => (
        <View
          key={index}
          style={[styles.bar, { backgroundColor: index < tricks ? tint : token('border') }]}
        />
      ))}
      <Text
        size={past ? 12 : 9}
        weight="bold"
        style={[styles.label, { color: past ? tint : token('quiet') }]}
      >
        {past ? `+${tricks - BOOK}` : copy('BOOK', 'الأساس')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  board: { flexDirection: 'row', alignItems: 'center', borderRadius: 14, padding: 6 },
  middle: { alignItems: 'center', gap: 2 },
  side: { flex: 1, alignItems: 'center', gap: 2 },
  book: { flexDirection: 'row', alignItems: 'center', gap: 2, height: 16 },
  bar: { width: 8, height: 12, borderRadius: 3 },
  label: { minWidth: 34, textAlign: 'center' },
});
