/*
 * Draws the bar above the felt: one team's score on each side of the contract, then buttons for
 * the rules and the recap. Everything shown comes from the state, and presses go back through two
 * callbacks. The viewer's own team is put first whatever its number, so the labels and colours
 * stay in place and only the team looked up changes.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Phrase } from '../../cards/lines';
import { otherTeam, type Team } from '../../seats';
import { GOLD, GREEN, IconButton, ON_GOLD, RED, useArcadeCopy, useInk, usePanel } from '../../ui';
import { balootTeamOf } from '../cards';
import type { BalootView } from '../view';
import { Contract } from './Contract';

interface ScoreProps {
  state: BalootView;
  myTeam: Team;
  onRules(): void;
  /**
   * Absent until a hand has a result, and the recap button is absent with it.
   */
  onRecap?(): void;
}

export function Score({ state, myTeam, onRules, onRecap }: ScoreProps) {
  const { copy } = useArcadeCopy();
  return (
    <View style={styles.bar}>
      <View style={[styles.panel, usePanel()]}>
        <TeamScore state={state} team={myTeam} label={copy('Us', 'حنا')} color={GREEN} />
        <Purchase state={state} myTeam={myTeam} />
        <TeamScore state={state} team={otherTeam(myTeam)} label={copy('Them', 'هم')} color={RED} />
      </View>
      <View style={styles.buttons}>
        <IconButton icon="book-outline" label={copy('Baloot rules', 'قوانين البلوت')} onPress={onRules} />
        {onRecap && <IconButton icon="list" label={copy('Hand recap', 'ملخص الجولة')} onPress={onRecap} />}
      </View>
    </View>
  );
}

/**
 * Being accessible as a whole, the column is one element to a screen reader, which takes the
 * label, score and tricks together.
 */
function TeamScore({
  state,
  team,
  label,
  color,
}: {
  state: BalootView;
  team: Team;
  label: string;
  color: string;
}) {
  const { copy } = useArcadeCopy();
  const ink = useInk();
  // Shown only during play. English needs two forms, "1 trick" but "0 tricks"; the Arabic puts the
  // number after a colon and gets by with one.
  const tricks = state.tricksWon[team];
  return (
    <View accessible style={styles.team}>
      <Text size={12} weight="bold" style={{ color: ink(color) }}>
        {label}
      </Text>
      <View style={styles.figures}>
        <Text size={22} weight="bold" tone="fg">
          {String(state.scores[team])}
        </Text>
        <Text size={10} tone="quiet">
          {`/${state.winningScore}`}
        </Text>
      </View>
      {state.phase === 'play' && (
        <Text size={10} tone="quiet">
          {copy(tricks === 1 ? '{tricks} trick' : '{tricks} tricks', 'الأكلات: {tricks}', { tricks })}
        </Text>
      )}
    </View>
  );
}

/**
 * Without a mode there is no contract yet: the chip is missing and the line gives the hand number
 * and says that bidding is on. With one, the chip shows it, with the factor added only above 1.
 */
function Purchase({ state, myTeam }: Pick<ScoreProps, 'state' | 'myTeam'>) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { mode, trumpSuit, multiplier, buyerSeat, handNumber } = state;
  // Fill and ink are chosen as a pair, so that the text suits the ground it lies on.
  const [fill, ink] = mode === 'sun' ? [GOLD, ON_GOLD] : [token('accent'), token('on-accent')];
  // Compared with null because 0 is a seat too. Without a buyer this is false and the text below
  // would say that they bought, but it is shown only once there is a mode.
  const ours = buyerSeat !== null && balootTeamOf(buyerSeat) === myTeam;
  const buyers = ours ? copy('We bought', 'حنا شرينا') : copy('They bought', 'هم شروا');
  return (
    <View style={styles.purchase}>
      {mode && (
        <Phrase style={[styles.chip, { backgroundColor: fill }]}>
          <Contract mode={mode} trumpSuit={trumpSuit} color={ink} />
          {multiplier > 1 && (
            <Text size={12} weight="bold" style={{ color: ink }}>
              {`×${multiplier}`}
            </Text>
          )}
        </Phrase>
      )}
      <Text size={11} weight="semibold" tone="quiet" style={styles.centered}>
        {mode ? buyers : copy('Hand {handNumber} · bidding', 'الجولة {handNumber} · المشترى', { handNumber })}
      </Text>
    </View>
  );
}

/**
 * The three columns share the panel as 2 : 3 : 2. Of 280 inside the padding, each team gets 80 and
 * the contract 120.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 8, minHeight: 76 },
  panel: { flex: 1, flexDirection: 'row', alignItems: 'center', borderRadius: 14, paddingHorizontal: 4 },
  buttons: { gap: 4, justifyContent: 'center' },
  team: { flex: 2, alignItems: 'center' },
  figures: { flexDirection: 'row', alignItems: 'baseline' },
  purchase: { flex: 3, alignItems: 'center', gap: 4 },
  chip: { borderRadius: 13, paddingHorizontal: 8, paddingVertical: 4 },
  centered: { textAlign: 'center' },
});
