/*
 * Draws the row that opens the rewards screen. The number of unclaimed rewards decides its icon,
 * wording, colours and border. The text column is measured after layout, and its height goes
 * through state to the slanted end piece, which so keeps up with a row that larger or wrapped text
 * has made taller.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { utcDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import { Icon } from '@/design/controls/Icon';
import { counted } from '@/design/sentence';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { type ArcadeProgress, unclaimed } from '../progress';
import { Slant, useArcadeCopy } from '../ui';
import { NIGHT } from './colors';

/**
 * Serves as both the first guess before layout and the minimum of the text column, so text that
 * fits within it needs no second render.
 */
const LEAST_HEIGHT = 56;

/** Leads to the rewards, and shines while some of them wait. */
export function CheckInBanner({ progress }: { progress: ArcadeProgress }) {
  const router = useRouter();
  const { ar, copy } = useArcadeCopy();
  // The day is reckoned with utcDay here, while the player strip calls useToday without an
  // argument; near midnight the two can stand on different days.
  const count = unclaimed(progress, useToday(utcDay));
  // A count of 1 reads "1 reward ready to claim" and 3 reads "3 rewards ready to claim"; at 0 the
  // line shows the check-ins instead, such as "Day 2/7 streak".
  const waiting = count > 0;
  const { checkIns } = progress;
  // Measuring cannot run in circles: the slant is always 92 wide and the row centres its children,
  // so a new slant height neither rewraps nor stretches the text.
  const [height, setHeight] = useState(LEAST_HEIGHT);
  return (
    <Tap
      role="button"
      onPress={() => router.push('/arcade/rewards')}
      style={[styles.banner, ar && styles.reversed, waiting && styles.shining]}
      pressedStyle={styles.pressed}
    >
      <View style={styles.mark}>
        <Icon name={waiting ? 'gift' : 'calendar'} size={18} color={NIGHT.ink} />
      </View>
      <View style={styles.texts} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
        <Text size={13.5} weight="bold" style={{ color: NIGHT.text }}>
          {copy('Daily Check-In & Challenges', 'المكافآت والتحديات اليومية')}
        </Text>
        <Text size={11.5} weight="semibold" style={{ color: waiting ? NIGHT.gold : NIGHT.faintText }}>
          {waiting
            ? copy(
                count === 1 ? '{count} reward ready to claim' : '{count} rewards ready to claim',
                counted(
                  count,
                  'مكافأة وحدة جاهزة للاستلام',
                  'مكافأتين جاهزة للاستلام',
                  '{count} مكافآت جاهزة للاستلام',
                  '{count} مكافأة جاهزة للاستلام',
                ),
                { count },
              )
            : copy('Day {checkIns}/7 streak · View challenges', 'سلسلة اليوم {checkIns}/7 · عرض التحديات', {
                checkIns,
              })}
        </Text>
      </View>
      <Slant width={92} height={height} color={waiting ? NIGHT.gold : NIGHT.cream}>
        <Text size={13} weight="bold" style={{ color: NIGHT.ink }}>
          {waiting ? copy('Claim', 'استلم') : copy('Open', 'عرض')}
        </Text>
      </Slant>
    </Tap>
  );
}

/**
 * The side of the slanted end has no padding, so it reaches the border and is clipped by the
 * rounded corners. For Arabic the row runs the other way, and the padding of 10 moves with the
 * icon.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 10,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: NIGHT.hairline,
    backgroundColor: NIGHT.fill,
    overflow: 'hidden',
  },
  reversed: { flexDirection: 'row-reverse', paddingLeft: 0, paddingRight: 10 },
  shining: { borderColor: 'rgba(245,196,81,0.65)' },
  pressed: { opacity: 0.85 },
  mark: {
    width: 36,
    height: 36,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: NIGHT.gold,
  },
  texts: { flex: 1, minHeight: LEAST_HEIGHT, justifyContent: 'center', paddingVertical: 6 },
});
