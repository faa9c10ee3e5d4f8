/*
 * Shows a seat's player in one row: avatar, colour, name, a sign for auto-play or a bot, and the
 * number of pieces home. It holds no state of its own and works everything out from the table on
 * each render. The row is built once as `content` and then wrapped in a button or a plain view,
 * depending on whether the player can be opened.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import type { Seat } from '../../seats';
import { type BoardProps, seatAt } from '../../table/room';
import { RED, useArcadeCopy, useInk } from '../../ui';
import type { LudoState } from '../rules';
import { SEAT_TINTS } from './colors';
import { piecesHome, piecesOut } from './scene';

const AVATAR = { size: 18 };

/** Who plays the yard beside it, and how far they are. */
export function Badge({ seat, table, offline, play, onPlayer }: BoardProps<LudoState> & { seat: Seat }) {
  const { copy, plain } = useArcadeCopy();
  const { token } = useZuiTheme();
  const ink = useInk();
  const color = SEAT_TINTS[seat];
  const sitter = seatAt(table, seat);
  // An empty seat still takes the badge's height, so its neighbours stay in place. The hooks stand
  // above this return because React needs the same ones on each render.
  if (!sitter) return <View style={styles.badge} />;

  const { state } = table;
  const playing = table.status === 'playing';
  const own = seat === table.mySeat;
  // Tied to `playing`, so that no seat stays highlighted for a `turnSeat` left over from a match
  // that has ended.
  const onTurn = playing && seat === state.turnSeat;
  const out = state.forfeitedSeats.includes(seat);
  const auto = state.autoPlaySeats.includes(seat);
  const home = piecesHome(state, seat);
  // Pieces after 5 and 12 steps give "5, 12". With none out the text is empty, which is falsy and
  // picks the shorter sentence below.
  const steps = piecesOut(state, seat).join(', ');
  const standing = steps
    ? plain('{home} home, others after {steps} steps', 'وصلت {home}، والباقي بعد خطوات: {steps}', {
        home,
        steps,
      })
    : plain('{home} home', 'وصلت {home}', { home });
  // The base style has a transparent border of the same width, so colouring it on a turn does not
  // shift the row. `out` comes last and fades whatever the others set.
  const style = [
    styles.badge,
    onTurn && { borderColor: color, backgroundColor: token('bg2') },
    out && styles.out,
  ];
  // The flash is a switch only on the player's own badge, in a running online match they have not
  // left. Elsewhere it is a mere icon, and auto-play wins over the bot's sign when both apply.
  const content = (
    <>
      <ZuiAvatar silent name={sitter.name} imageUri={mediaUrl(sitter.avatarUrl)} metrics={AVATAR} />
      <View style={[styles.dot, { backgroundColor: color }]} />
      <Text
        numberOfLines={1}
        size={12}
        weight={onTurn ? 'bold' : 'semibold'}
        tone={onTurn ? 'fg' : 'quiet'}
        style={[styles.name, out && styles.struck]}
      >
        {sitter.name}
      </Text>
      {own && playing && !offline && !out ? (
        // On a slow line it may be turned over just before the finger comes.
        <TapSubject value={`${auto}`}>
          <Tap
            role="button"
            label={auto ? copy('Stop auto-play', 'أوقف اللعب التلقائي') : copy('Auto-play', 'لعب تلقائي')}
            margin={10}
            onPress={() => play({ action: 'toggle_auto' })}
            style={[styles.auto, { backgroundColor: auto ? RED : token('bg3') }]}
          >
            <Icon name="flash" size={11} color={auto ? '#FFFFFF' : RED} />
          </Tap>
        </TapSubject>
      ) : (
        (auto || sitter.isBot) && (
          <Icon name={auto ? 'flash' : 'hardware-chip-outline'} size={12} color={auto ? RED : token('fg2')} />
        )
      )}
      <View collapsable={false} role="img" aria-label={out ? copy('Out', 'طلع') : standing}>
        <Text size={12} weight="bold" style={{ color: ink(color) }}>
          {out ? copy('Out', 'طلع') : home}
        </Text>
      </View>
    </>
  );
  // One's own badge is excluded, as is a sitter without a `userId`, which has no player to open.
  // Since the auto-play switch appears on one's own badge alone, the two buttons never lie inside
  // each other.
  return onPlayer && sitter.userId && !own ? (
    <Tap role="button" onPress={() => onPlayer(sitter)} style={style}>
      {content}
    </Tap>
  ) : (
    <View style={style}>{content}</View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 30,
    maxWidth: '49%',
    paddingHorizontal: 6,
    borderRadius: 15,
    borderWidth: 2,
    borderColor: 'transparent',
  },
  out: { opacity: 0.6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  name: { flexShrink: 1 },
  struck: { textDecorationLine: 'line-through' },
  auto: { width: 18, height: 18, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
});
