/*
 * Shows the player's picture, name and stats beside a coin pill and a button for the ranking. The
 * pill works in two steps, and the strip holds its state: the first tap unfolds the number of
 * coins, the second opens the rewards. A tap on the player folds it again, and so does leaving by
 * either button.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useToday } from '@/core/time/whileShown';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { type ArcadeProgress, playStreak } from '../progress';
import { Coin, Lively, useArcadeCopy, useMotion } from '../ui';
import { ArcadeStreakRim } from './ArcadeStreakRim';
import { NIGHT } from './colors';
import { statsLine } from './statsLine';

export interface PlayerStripProps {
  name: string;
  avatarUri?: string;
  /**
   * The coins, the colour of the rim and the line of stats are all derived from this.
   */
  progress: ArcadeProgress;
}

/** Who is playing, with the coins and the way to the ranking. */
export function PlayerStrip({ name, avatarUri, progress }: PlayerStripProps) {
  const router = useRouter();
  const { copy, pick } = useArcadeCopy();
  // While it is false the player's area is disabled, as folding the pill is all that a tap there
  // does.
  const [pillOpen, setPillOpen] = useState(false);
  // Read once for both the rim and the stats, so that the two speak of the same day.
  const today = useToday();

  // The strip stays mounted under the screen that opens. Without folding first, the player would
  // come back to an open pill, whose next tap leads straight to the rewards.
  function leaveFor(route: '/arcade/rewards' | '/arcade/ranking') {
    setPillOpen(false);
    router.push(route);
  }

  return (
    <View style={styles.strip}>
      <Tap disabled={!pillOpen} onPress={() => setPillOpen(false)} style={styles.player}>
        <View>
          <ArcadeStreakRim active={playStreak(progress, today) > 0} />
          <View style={styles.avatar}>
            <ZuiAvatar silent name={name} imageUri={avatarUri} metrics={{ size: 44 }} />
          </View>
        </View>
        <View style={styles.texts}>
          <Text numberOfLines={1} size={16} weight="bold" style={styles.name}>
            {name}
          </Text>
          <Text numberOfLines={1} size={12} weight="semibold" style={styles.stats}>
            {statsLine(progress, today, pick)}
          </Text>
        </View>
      </Tap>
      <CoinPill
        coins={progress.coins}
        open={pillOpen}
        onPress={() => (pillOpen ? leaveFor('/arcade/rewards') : setPillOpen(true))}
      />
      <Tap
        role="button"
        label={copy('Leaderboard', 'لوحة الصدارة')}
        onPress={() => leaveFor('/arcade/ranking')}
        margin={4}
        style={styles.trophy}
      >
        <Icon name="trophy" size={17} color={NIGHT.ink} />
      </Tap>
    </View>
  );
}

/**
 * Keeps no state of its own and only reports the tap; the strip decides what it means. The label
 * names the number of coins even while folded, so a screen reader need not open the pill to learn
 * it.
 */
function CoinPill({ coins, open, onPress }: { coins: number; open: boolean; onPress(): void }) {
  const { copy } = useArcadeCopy();
  // Goes to Lively as the layout motion for the change in width when the number and the icon come
  // or go.
  const { unfold } = useMotion();
  // Grouped in the manner of the device's locale: 12500 becomes "12,500" in US English.
  const count = coins.toLocaleString();
  return (
    <Tap
      role="button"
      label={copy('Zemb Coins: {count}', 'كوينز زمب: {count}', { count })}
      expanded={open}
      onPress={onPress}
      margin={4}
    >
      <Lively layout={unfold} style={[styles.pill, open && styles.openPill]}>
        <Coin size={20} />
        {open && (
          <>
            <Text size={13} weight="bold" style={styles.count}>
              {count}
            </Text>
            <Icon name="information-circle" size={14} color={NIGHT.ink} />
          </>
        )}
      </Lively>
    </Tap>
  );
}

/**
 * The picture's offset of 3 centres its 44 within the rim's default 50, so these three numbers
 * change together. Folded, the pill is a circle: the coin's 20, twice 7 of padding and twice 1 of
 * border make 36, the same as its height.
 */
const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: NIGHT.hairline,
    backgroundColor: NIGHT.fill,
  },
  player: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  avatar: { position: 'absolute', top: 3, left: 3 },
  texts: { flex: 1 },
  name: { color: NIGHT.text, textAlign: 'left' },
  stats: { color: NIGHT.faintText, textAlign: 'left' },
  pill: {
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 7,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(245,196,81,0.55)',
    overflow: 'hidden',
  },
  openPill: { backgroundColor: NIGHT.gold, borderColor: NIGHT.gold },
  count: { color: NIGHT.ink, fontVariant: ['tabular-nums'] },
  trophy: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: NIGHT.gold,
  },
});
