/*
 * Renders the body of the recap dialog from the hand recap in the state, and nothing while there
 * is none. A heading gives the outcome, a phrase names trump and any contract, and a table sets
 * the two teams side by side. The viewer's own team decides the column heads.
 */
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Phrase } from '../../cards/lines';
import { RecapTable } from '../../cards/RecapTable';
import { otherTeam } from '../../seats';
import { GREEN, RED, TEAL, useArcadeCopy, useInk } from '../../ui';
import { Bid } from './Bid';
import type { ScoreboardProps } from './Scoreboard';
import { TrumpWords, Words } from './Trump';

/** How the hand was scored. */
export function Recap({ state: { handRecap }, myTeam, seated }: ScoreboardProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const ink = useInk();
  // The hooks above have to stay ahead of this return, because React needs the same hooks in the
  // same order on every render.
  if (!handRecap) return null;
  const { made, contract } = handRecap;
  // A hand without a contract has made as null, which also lands on the second text here; the
  // heading therefore tests for null before it uses outcome.
  const outcome = made ? copy('Contract made', 'تحقق العقد') : copy('Contract set', 'انكسر العقد');
  // Indexed by team number, for viewers without a seat, to whom "Us" and "Them" would mean
  // nothing.
  const letters = [copy('A', 'أ'), copy('B', 'ب')];
  const color = token('fg2');
  return (
    <>
      <Text size={16} weight="bold" style={{ color: ink(made === false ? RED : GREEN), textAlign: 'center' }}>
        {made === null ? copy('Classic scoring', 'حساب كلاسيك') : outcome}
      </Text>
      <Phrase>
        <TrumpWords suit={handRecap.trumpSuit} color={color} />
        {contract && <Words text={copy('· contract', '· العقد')} color={color} />}
        {contract && <Bid tricks={contract.tricks} suit={contract.suit} color={color} />}
      </Phrase>
      <RecapTable
        myTeam={myTeam}
        columnWidth={56}
        heads={[
          { label: seated ? copy('Us', 'حنا') : letters[myTeam], color: token('accent-ink') },
          { label: seated ? copy('Them', 'هم') : letters[otherTeam(myTeam)], color: TEAL },
        ]}
        rows={[
          { label: copy('Tricks', 'الأكلات'), values: handRecap.tricksWon },
          { label: copy('Honors (A K Q J)', 'الأوراق الكبيرة (A K Q J)'), values: handRecap.honors },
          { label: copy('This hand', 'هذي الجولة'), values: handRecap.scoreDelta, sign: '+', large: true },
          { label: copy('Match', 'المباراة'), values: handRecap.scoreAfter, large: true },
        ]}
      />
    </>
  );
}
