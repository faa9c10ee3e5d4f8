/*
 * Shows one other player as a small panel: a fan of card backs, the avatar and name, and the
 * number of cards left. Everything is read from the table state by seat index, so the panel keeps
 * nothing itself. Being out of the game outranks the card count in the last line and also hides
 * the ONE! badge.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { startsRightToLeft } from '@/design/scripts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SeatArea } from '../../cards/SeatArea';
import { teamIndexOf } from '../../seats';
import type { ArcadeSeat, BoardProps } from '../../table/room';
import { Lively, RED, seatColor, useArcadeCopy, useInk, useMotion, usePanel } from '../../ui';
import type { ZembOneView } from '../view';
import { alongFan } from './looks';
import { OneBack } from './OneCard';

const AVATAR = { size: 20 };

interface OpponentProps extends Pick<BoardProps<ZembOneView>, 'table' | 'onPlayer'> {
  player: ArcadeSeat;
}

export function Opponent({ table, player, onPlayer }: OpponentProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { pop } = useMotion();
  const { state } = table;
  const { seatIndex: seat, name } = player;
  const color = seatColor(seat);
  // A seat without an entry counts as holding no cards, which draws an empty fan and a 0.
  const count = state.handCounts[seat] ?? 0;
  const out = state.forfeitedSeats.includes(seat);
  // The turn seat alone is not enough: once the table stops playing, no panel is marked.
  const onTurn = table.status === 'playing' && seat === state.turnSeat;
  // Worked out for every table, but shown in team mode only.
  const inTeam =
    teamIndexOf(seat) === 0 ? copy('A·{name}', 'أ·{name}', { name }) : copy('B·{name}', 'ب·{name}', { name });
  // A spectator sees four of these side by side, each too narrow for a spread fan.
  const crowded = table.mySeat === null && table.seats.length > 3;
  const ink = useInk()(color);
  // A single card left is coloured with the accent as a warning; other counts take the readable
  // form of the seat's colour.
  const countColor = count === 1 ? token('accent-ink') : ink;

  // The fan stops at seven backs while the number below it gives the true count, so a hand of 12
  // shows seven backs and 12. The badge needs exactly one card as well as the call, so it goes
  // away when the player draws, even if the seat is still listed as having called.
  return (
    <SeatArea
      table={table}
      seat={seat}
      onPlayer={onPlayer}
      style={[styles.card, usePanel(), onTurn && [styles.onTurn, { borderColor: color }], out && styles.out]}
    >
      <Backs count={Math.min(count, 7)} tint={color} step={crowded ? 4 : 6.5} />
      <View style={styles.line}>
        <ZuiAvatar silent name={name} imageUri={mediaUrl(player.avatarUrl)} metrics={AVATAR} />
        {state.autoPlaySeats.includes(seat) && <Icon name="flash" size={11} color={ink} />}
        <Text
          numberOfLines={1}
          size={12}
          weight={onTurn ? 'bold' : 'regular'}
          tone={onTurn ? 'fg' : 'quiet'}
          // In the name's own direction, or its beginning would be cut off instead of its end.
          style={[
            styles.name,
            { writingDirection: startsRightToLeft(name) ? 'rtl' : 'ltr' },
            out && styles.struck,
          ]}
        >
          {state.teamMode ? inTeam : name}
        </Text>
      </View>
      <Text size={12} weight="bold" style={{ color: out ? RED : countColor }}>
        {out ? copy('Out', 'طلع') : String(count)}
      </Text>
      {count === 1 && !out && state.calledOneSeats.includes(seat) && (
        <Lively entering={pop} style={[styles.call, { backgroundColor: token('accent') }]}>
          <Text size={10} weight="bold" tone="on-accent">
            {copy('ONE!', 'وان!')}
          </Text>
        </Lively>
      )}
    </SeatArea>
  );
}

/**
 * The props are plain values, so memo leaves the fan alone until the number of backs, the tint or
 * the step changes.
 */
const Backs = memo(function Backs({ count, tint, step }: { count: number; tint: string; step: number }) {
  return (
    <View style={styles.fan}>
      {Array.from({ length: count }, (_, index) => {
        // Halved, so it runs from -0.5 to 0.5. Seven backs with a step of 6.5 reach 22.75 to
        // either side, turned 22 degrees, and the outer ones lie 2.5 lower than the middle one.
        // With a step of 4 they reach 14. A single back gets 0 and stays upright in the centre.
        const along = alongFan(index, count) / 2;
        const place = { left: along * count * step, top: Math.abs(along) * 5 + 3 };
        return (
          <View key={index} style={[styles.back, place, { transform: [{ rotate: `${along * 44}deg` }] }]}>
            <OneBack width={20} height={30} tint={tint} />
          </View>
        );
      })}
    </View>
  );
});

const styles = StyleSheet.create({
  // The same basis and the same outer size on turn and off it, so that the row never moves.
  card: { flex: 1, maxWidth: 160, alignItems: 'center', gap: 2, padding: 5, borderRadius: 14 },
  onTurn: { borderWidth: 2, padding: 4 },
  out: { opacity: 0.55 },
  fan: { width: 20, height: 40 },
  back: { position: 'absolute' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%' },
  name: { flexShrink: 1 },
  struck: { textDecorationLine: 'line-through' },
  call: {
    position: 'absolute',
    top: -6,
    right: -4,
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 10,
  },
});
