/*
 * Turns a game and the current choices into the questions of a table's setup sheet. None of the
 * components here keeps a choice: each answer leaves through choose, and the view changes once the
 * owner passes new choices back in. planTable decides which questions apply, and TableOptions
 * branches on its result: an online table gets Privacy and Stakes, one on this phone gets
 * Opponents and a note that play is free. Privacy and Opponents call planTable again with the same
 * props, so they agree with the parent's plan.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { type ArcadeGame, hasHiddenHands, isOnlineOnly } from '../catalogue';
import { ENTRY_FEES } from '../table/room';
import { TABLE_FACTS } from '../tableGames';
import { Caption, Card, Choices, DifficultyChoices, GOLD, useArcadeCopy, useInk } from '../ui';
import { planTable, type TableChoices, TWO_VS_TWO, totalPrize } from './newTableChoices';

export interface TableOptionsProps {
  game: ArcadeGame;
  choices: TableChoices;
  /**
   * Gets only the field that was answered, so the implementer has to merge it into the choices it
   * holds; replacing them would lose the other answers.
   */
  choose(changes: Partial<TableChoices>): void;
}

/**
 * The children may be more than one control: Privacy puts the audience under the spectators
 * answer, and Stakes puts the prize box under the fee.
 */
const Question = ({ text, children }: { text: string; children: ReactNode }) => (
  <View style={styles.question}>
    <Caption text={text} />
    {children}
  </View>
);

/** Everything that the New table sheet asks about a table game. */
export function TableOptions(props: TableOptionsProps) {
  const { game, choices, choose } = props;
  const { copy } = useArcadeCopy();
  // Branch on the plan and not on the raw choices: for an online-only game plan.online is true
  // even while choices.online is false.
  const plan = planTable(game, choices);
  // Added after 2, 3 and 4 in the players question. The choice can outlive a change of game, so a
  // held 2 vs 2 (5) may have no option here; the question then shows 4, which is also what
  // clamping 5 to a game of 2 to 4 seats gives.
  const teams = plan.offersTeams ? ([[TWO_VS_TWO, copy('2 vs 2', '٢ ضد ٢')]] as const) : [];
  return (
    <>
      {!isOnlineOnly(game) && (
        <Choices
          options={[
            [true, copy('Online table', 'طاولة أونلاين')],
            [false, copy('This phone', 'هذا الجوال')],
          ]}
          value={plan.online}
          onChange={(online) => choose({ online })}
        />
      )}
      <Card>
        {plan.ruleOptions.length > 0 && (
          <Question text={copy('Rules', 'النظام')}>
            <Choices
              options={plan.ruleOptions.map(([rule, en, ar]) => [rule, copy(en, ar)])}
              value={plan.rule}
              onChange={(rule) => choose({ rule })}
            />
          </Question>
        )}
        {plan.online ? <Privacy {...props} /> : <Opponents {...props} />}
        {plan.asksPlayers && (
          <Question text={copy('Players', 'اللاعبين')}>
            <Choices
              options={[[2, '2'], [3, '3'], [4, '4'], ...teams]}
              value={choices.players === TWO_VS_TWO && !plan.teams ? 4 : choices.players}
              onChange={(players) => choose({ players })}
            />
          </Question>
        )}
        {plan.online ? (
          <Stakes {...props} />
        ) : (
          <Caption
            text={copy('Offline play is always free (0 coins).', 'اللعب بدون نت مجاني دايمًا (٠ كوين).')}
          />
        )}
      </Card>
    </>
  );
}

/**
 * Going private hides the spectators question but leaves choices.spectators as it was, so a yes is
 * back when the table turns public again. newRoomRequest checks asksSpectators too, so the hidden
 * yes is not sent.
 */
function Privacy({ game, choices, choose }: TableOptionsProps) {
  const { copy } = useArcadeCopy();
  return (
    <>
      <Question text={copy('Table privacy', 'خصوصية الطاولة')}>
        <Choices
          options={[
            [false, copy('Public', 'عامة')],
            [true, copy('Private', 'خاصة')],
          ]}
          value={choices.isPrivate}
          onChange={(isPrivate) => choose({ isPrivate })}
        />
      </Question>
      {planTable(game, choices).asksSpectators && (
        <Question text={copy('Spectators, posted when the match starts', 'متفرجين، وينزل منشور لما تبدأ')}>
          <Choices
            options={[
              [false, copy('No', 'لا')],
              [true, copy('Yes', 'إيه')],
            ]}
            value={choices.spectators}
            onChange={(spectators) => choose({ spectators })}
          />
          {choices.spectators && (
            <Choices
              options={[
                ['friends', copy('Friends', 'الأصحاب')],
                ['inner_circle', copy('Inner circle', 'المقربين')],
              ]}
              value={choices.audience}
              onChange={(audience) => choose({ audience })}
            />
          )}
        </Question>
      )}
    </>
  );
}

/**
 * A game with hidden hands is not asked about the opponent, because planTable sets bots for it
 * whatever choices.bots says.
 */
function Opponents({ game, choices, choose }: TableOptionsProps) {
  const { copy } = useArcadeCopy();
  // levels is empty when a friend plays on this phone, which hides the difficulty. A held 'hard'
  // that the game does not offer is shown as 'normal', while the choice itself stays 'hard' for
  // the next game.
  const { levels, difficulty } = planTable(game, choices);
  return (
    <>
      {!hasHiddenHands(game) && (
        <Question text={copy('Opponent', 'الخصم')}>
          <Choices
            options={[
              [true, copy('Bot', 'روبوت')],
              [false, copy('Friend on this phone', 'صاحبك على نفس الجوال')],
            ]}
            value={choices.bots}
            onChange={(bots) => choose({ bots })}
          />
        </Question>
      )}
      {levels.length > 0 && (
        <Question text={copy('Difficulty', 'الصعوبة')}>
          <DifficultyChoices
            offered={levels}
            value={difficulty}
            onChange={(level) => choose({ difficulty: level })}
          />
        </Question>
      )}
    </>
  );
}

function Stakes({ game, choices, choose }: TableOptionsProps) {
  const { token } = useZuiTheme();
  const { copy } = useArcadeCopy();
  const ink = useInk();
  // The fee times the seats, so 100 with 2 vs 2 in a four-seat game gives 400. A free table gives
  // 0, and that zero selects the plain border and the free match text.
  const prize = totalPrize(game, choices);
  return (
    <>
      <Question text={copy('Entry Fee', 'رسوم الدخول')}>
        <Choices
          options={ENTRY_FEES.map((fee) => [fee, fee ? String(fee) : copy('Free', 'مجاني')])}
          value={choices.entryFee}
          onChange={(entryFee) => choose({ entryFee })}
        />
        <View style={[styles.prize, { borderColor: prize ? GOLD : token('border') }]}>
          <Caption text={copy('Total Prize', 'إجمالي الجائزة')} />
          <Text size={14} weight="bold" style={{ color: prize ? ink(GOLD) : token('fg') }}>
            {prize ? copy('{prize} coins', '{prize} كوين', { prize }) : copy('Free match', 'مباراة مجانية')}
          </Text>
        </View>
      </Question>
      {/* A town with a Storyteller has its own hours. */}
      {!TABLE_FACTS[game].storyteller && (
        <Question text={copy('Turn Time', 'وقت الدور')}>
          <Choices
            options={[
              [15, copy('15s', '١٥ ث')],
              [30, copy('30s', '٣٠ ث')],
              [60, copy('60s', '٦٠ ث')],
            ]}
            value={choices.turnTimeSec}
            onChange={(turnTimeSec) => choose({ turnTimeSec })}
          />
        </Question>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  question: { gap: 6 },
  prize: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    borderRadius: 10,
    borderWidth: 1,
  },
});
