/*
 * Shows in a dialog how the last hand was counted: contract and buyers, special outcomes, a table
 * of both teams' figures, and the projects. The figures of the hand come from
 * state.lastHandResult, while the totals and the winner are read from the running state. Children
 * go into the foot, where the board puts its next-hand button.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Phrase } from '../../cards/lines';
import { RecapTable } from '../../cards/RecapTable';
import type { Team } from '../../seats';
import { Dialog, GOLD, GREEN, RED, useArcadeCopy, useInk } from '../../ui';
import { projectCalled } from '../projects';
import type { BalootHandResult } from '../state';
import type { BalootView } from '../view';
import { Contract } from './Contract';
import { BALOOT_PURPLE, isWonByScore } from './reading';

interface RecapProps {
  state: BalootView;
  myTeam: Team;
  close(): void;
  children?: ReactNode;
}

/** How the last hand was scored; nothing before there is one. */
export function Recap({ state, myTeam, close, children }: RecapProps) {
  const { copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const result = state.lastHandResult;
  // Has to stay below the hooks, since React needs the same hooks to run on every render.
  if (!result) return null;
  const { handNumber, multiplier, projects } = result;
  // Worked out in any case but used only for a game won by score. With no winner yet it would read
  // as a loss for the viewer.
  const verdict =
    state.winnerTeam === myTeam
      ? copy('We win the sakka', 'أخذنا الصكة')
      : copy('They win the sakka', 'أخذوا الصكة');
  const title = isWonByScore(state)
    ? verdict
    : copy('Hand {handNumber} recap', 'ملخص الجولة {handNumber}', { handNumber });
  const buyers =
    result.buyerTeam === myTeam ? copy('we bought', 'حنا شرينا') : copy('they bought', 'هم شروا');

  // A doubled hand bought by the viewer's team reads "· we bought · ×2"; with a multiplier of 1
  // the factor is left out. The heads are fixed as Us and Them while the values go in by team, so
  // myTeam goes along for RecapTable to match them.
  return (
    <Dialog title={title} close={close} footer={children}>
      <Phrase>
        <Contract mode={result.mode} trumpSuit={result.trumpSuit} color={token('fg2')} size={13} />
        <Text size={13} tone="quiet">
          {`· ${buyers}${multiplier > 1 ? ` · ×${multiplier}` : ''}`}
        </Text>
      </Phrase>
      <Flags result={result} myTeam={myTeam} />
      <RecapTable
        myTeam={myTeam}
        columnWidth={64}
        heads={[
          { label: copy('Us', 'حنا'), color: GREEN },
          { label: copy('Them', 'هم'), color: RED },
        ]}
        rows={[
          { label: copy('Tricks', 'الأكلات'), values: result.tricksWon },
          { label: copy('Abnat', 'الأبناط'), values: result.trickRaw },
          { label: copy('Projects', 'المشاريع'), values: result.projectRaw },
          { label: copy('Game points', 'النقاط'), values: result.awarded, sign: '+', large: true },
          { label: copy('Total', 'المجموع'), values: state.scores, large: true },
        ]}
      />
      {projects.length > 0 && (
        <Flag color={GOLD} text={projects.map(({ type }) => pick(projectCalled(type))).join(' · ')} />
      )}
    </Dialog>
  );
}

/**
 * Khasara is a plain flag, but the other two name a team or are null. They are compared with null,
 * so that a team whose value is falsy would still be shown.
 */
function Flags({ result, myTeam }: { result: BalootHandResult; myTeam: Team }) {
  const { copy } = useArcadeCopy();
  const { khasara, kabootTeam, balootTeam } = result;
  if (!khasara && kabootTeam === null && balootTeam === null) return null;
  // With no team this text would say that they swept; the null check at its use keeps it off the
  // screen. The Baloot text works in the same way.
  const kaboot =
    kabootTeam === myTeam ? copy('KABOOT · we swept', 'كبوت لنا') : copy('KABOOT · they swept', 'كبوت لهم');
  const baloot =
    balootTeam === myTeam ? copy('BALOOT +2 us', 'بلوت +٢ لنا') : copy('BALOOT +2 them', 'بلوت +٢ لهم');
  return (
    <Phrase style={styles.flags}>
      {khasara && <Flag color={RED} text={copy('KHASARA', 'خسارة')} />}
      {kabootTeam !== null && <Flag color={GOLD} text={kaboot} />}
      {balootTeam !== null && <Flag color={BALOOT_PURPLE} text={baloot} />}
    </Phrase>
  );
}

/**
 * Calls useInk in its body, so it must be used as a component and not called as a plain function
 * under a condition.
 */
const Flag = ({ text, color }: { text: string; color: string }) => (
  <Text size={13} weight="bold" style={{ color: useInk()(color), textAlign: 'center' }}>
    {text}
  </Text>
);

const styles = StyleSheet.create({ flags: { flexWrap: 'wrap', columnGap: 14 } });
