/*
 * Draws the pieces of a rewards screen: the coin balance, the strip of check-in days, a challenge
 * with its claim button and the grid of medals. What they show is worked out from their props on
 * each render; no state is held here, and a claim leaves only through the callback that
 * `ChallengeCard` is given. Wording comes in pairs of English and Arabic, from which
 * `useArcadeCopy` takes the reader's. Challenge and medal counts are capped at their targets for
 * display alone.
 */
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { CHECK_IN_REWARDS, type Challenge, isEarned, type Medal } from '../progress';
import { Card, Coin, GOLD, GREEN, Slanted, useArcadeCopy } from '../ui';

/**
 * `toLocaleString` groups the digits by the runtime's default locale, so 12500 reads 12,500 in US
 * English. That choice is not made by `copy`.
 */
export function CoinCard({ coins }: { coins: number }) {
  const { copy } = useArcadeCopy();
  return (
    <Card style={styles.coins}>
      <Coin size={44} />
      <Text size={30} weight="bold" tone="fg">
        {coins.toLocaleString()}
      </Text>
      <Text size={14} weight="bold" tone="fg">
        {copy('Zemb Coins', 'كوينز زمب')}
      </Text>
      <Text size={12} tone="quiet" style={styles.centered}>
        {copy(
          '100% earned-only — never bought, traded or cashed out. Used for virtual online table entry fees and prize pots.',
          'تُكسب ١٠٠٪ باللعب فقط — ما تنشرى ولا تتحول ولا تنسحب. تُستخدم لرسوم دخول الطاولات وجوائز الفائزين.',
        )}
      </Text>
    </Card>
  );
}

/** The seven days of a check-in run: `done` of them are ticked, and the one at `slot` is today's. */
export function CheckInStrip({ done, slot }: { done: number; slot: number }) {
  // `done` is a count and `slot` an index from 0. With both at 3, days 1 to 3 are ticked and Day 4
  // is outlined; once `done` is 4, the outlined day is ticked too.
  const { copy } = useArcadeCopy();
  // Six cells of 25% and a last one of 50% fill two rows: four cells, then two and the wide one.
  // An eighth reward would push the wide cell into a third row.
  return (
    <View style={styles.grid}>
      {CHECK_IN_REWARDS.map((coins, day) => (
        <View key={day} style={day < CHECK_IN_REWARDS.length - 1 ? styles.quarter : styles.half}>
          <Card style={[styles.day, day === slot && styles.today]}>
            <Text size={11} weight="semibold" tone="quiet">
              {copy('Day {day}', 'يوم {day}', { day: day + 1 })}
            </Text>
            <Icon
              name={day < done ? 'checkmark-circle' : 'ellipse'}
              size={20}
              color={day < done ? GREEN : GOLD}
            />
            <Text size={14} weight="bold" tone="fg">
              {`+${coins}`}
            </Text>
          </Card>
        </View>
      ))}
    </View>
  );
}

export interface ChallengeCardProps {
  challenge: Challenge;
  /** Today's count of what the challenge asks for. */
  count: number;
  /**
   * Wins over `count`: a claimed challenge shows no button, however high its count.
   */
  claimed: boolean;
  busy: boolean;
  claim(): void;
}

/**
 * Ends in one of three ways: the word for claimed, the button, or nothing while the target is not
 * reached. With a target of 3, a count of 2 shows 2/3 and no button, and a count of 5 shows 3/3
 * with the button.
 */
export function ChallengeCard({
  challenge: { title, detail, target, reward },
  count,
  claimed,
  busy,
  claim,
}: ChallengeCardProps) {
  const { copy, pick } = useArcadeCopy();
  return (
    <Card>
      <View style={styles.texts}>
        <Text size={15} weight="bold" tone="fg">
          {pick(title)}
        </Text>
        <Text size={13} tone="quiet">
          {dotted(pick(detail), `${Math.min(count, target)}/${target}`, `+${reward}`)}
        </Text>
      </View>
      {claimed ? (
        <Text size={14} weight="bold" style={styles.claimed}>
          {copy('Claimed', 'استلمتها')}
        </Text>
      ) : (
        count >= target && (
          <Slanted label={copy('Claim', 'استلم')} icon="gift" disabled={busy} onPress={claim} />
        )
      )}
    </Card>
  );
}

export function MedalGrid({ medals }: { medals: Medal[] }) {
  const { token } = useZuiTheme();
  const { pick } = useArcadeCopy();
  return (
    <View style={styles.grid}>
      {medals.map((medal) => {
        // Decides icon, colour and fading together. The figures below are capped apart from it, so
        // 12 of 10 reads 10/10.
        const earned = isEarned(medal);
        return (
          <View key={medal.id} style={styles.half}>
            <Card style={[styles.medal, !earned && styles.unearned]}>
              <Icon
                name={earned ? 'medal' : 'medal-outline'}
                size={28}
                color={earned ? GOLD : token('fg3')}
              />
              <Text size={14} weight="bold" tone="fg" style={styles.centered}>
                {pick(medal.title)}
              </Text>
              <Text size={12} tone="quiet" style={styles.centered}>
                {pick(medal.detail)}
              </Text>
              <Text size={12} weight="bold" tone="quiet">
                {`${Math.min(medal.current, medal.target)}/${medal.target}`}
              </Text>
            </Card>
          </View>
        );
      })}
    </View>
  );
}

/**
 * The grid's margin of -4 takes back the cells' outer padding of 4, so the cards meet the parent's
 * edges and stand 8 apart. `today` must follow `day` in the style array, since both set `padding`.
 */
const styles = StyleSheet.create({
  coins: { alignItems: 'center', gap: 4, paddingVertical: 18 },
  centered: { textAlign: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -4 },
  quarter: { width: '25%', padding: 4 },
  half: { width: '50%', padding: 4 },
  day: { flexGrow: 1, alignItems: 'center', gap: 4, padding: 9 },
  today: { borderWidth: 2, borderColor: GOLD, padding: 8 },
  texts: { gap: 2 },
  claimed: { color: GREEN },
  medal: { flexGrow: 1, alignItems: 'center', gap: 4, paddingHorizontal: 10 },
  unearned: { opacity: 0.6 },
});
