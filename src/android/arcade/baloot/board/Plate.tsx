/*
 * Draws one seat from the shared view: a pill with the name, overlapping card backs for seats
 * other than the bottom one, and a row of tags for what the seat has called or become. Nothing is
 * remembered here, so a tag comes and goes with the state, and Lively gives it its entrance.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SmallPrint } from '../../cards/SmallPrint';
import type { Side } from '../../cards/Trick';
import type { Seat } from '../../seats';
import { GOLD, GREEN, Lively, ON_GOLD, RED, TEAL, useArcadeCopy, useMotion } from '../../ui';
import { projectCalled } from '../projects';
import type { BalootView } from '../view';
import { BALOOT_PURPLE, CALL_LABELS, shownCall } from './reading';

interface PlateProps {
  state: BalootView;
  seat: Seat;
  name: string;
  ours: boolean;
  onTurn: boolean;
  side: Side;
}

/** One seat: its name, the backs of its cards, and what it has called. */
export function Plate({ state, seat, name, ours, onTurn, side }: PlateProps) {
  const { token } = useZuiTheme();
  // A seat without a count shows no backs, and a larger count is cut to 8, the size of a full
  // hand.
  const backs = Math.min(state.handCounts[seat] ?? 0, 8);
  // Two facts share the pill: its border tells the team as the viewer sees it, and its fill tells
  // the turn. The tone of the name switches with the fill, so the two must change together.
  const pill = { borderColor: ours ? GREEN : RED, backgroundColor: token(onTurn ? 'accent' : 'bg2') };
  return (
    <>
      <View style={[styles.pill, pill]}>
        {seat === state.dealer && (
          <View style={styles.dealer}>
            <SmallPrint>
              <Text allowFontScaling={false} size={9} weight="bold" style={{ color: ON_GOLD }}>
                D
              </Text>
            </SmallPrint>
          </View>
        )}
        <Text
          numberOfLines={1}
          size={12}
          weight="bold"
          tone={onTurn ? 'on-accent' : 'fg'}
          style={styles.name}
        >
          {name}
        </Text>
      </View>
      {side !== 'bottom' && (
        <View style={styles.backs}>
          {Array.from({ length: backs }, (_, index) => (
            <View key={index} style={[styles.back, { backgroundColor: token('accent') }]} />
          ))}
        </View>
      )}
      <Tags state={state} seat={seat} side={side} />
    </>
  );
}

function Tags({ state, seat, side }: Pick<PlateProps, 'state' | 'seat' | 'side'>) {
  const { copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  // The call is also the key of its tag, so a change from one call to another mounts a new tag,
  // which makes its entrance again, instead of swapping the text in place.
  const call = shownCall(state, seat);
  // One seat may have declared several projects. Their tags are keyed by index, which stays unique
  // even when two are of the same type.
  const projects = state.declaredProjects.filter((project) => project.seat === seat);
  return (
    <View style={[styles.tags, (side === 'top' || side === 'bottom') && styles.wide]}>
      {call && <Tag key={call} text={pick(CALL_LABELS[call])} fill={token('bg3')} ink={token('fg2')} />}
      {projects.map(({ type }, index) => (
        <Tag key={index} text={`${pick(projectCalled(type))}!`} fill={GOLD} ink={ON_GOLD} />
      ))}
      {seat === state.balootSeat && <Tag text={copy('BALOOT!', 'بلوت!')} fill={BALOOT_PURPLE} />}
      {state.autoPlaySeats.includes(seat) && <Tag text={copy('AUTO', 'تلقائي')} fill={TEAL} />}
      {seat === state.buyerSeat && (
        <Tag text={copy('BUYER', 'المشتري')} fill={token('accent')} ink={token('on-accent')} />
      )}
    </View>
  );
}

/** Filled, for it lies on the cloth or beside it. */
function Tag({ text, fill, ink = '#FFFFFF' }: { text: string; fill: string; ink?: string }) {
  // useMotion is a hook called inside the JSX. That holds as long as no early return or condition
  // is put before it.
  return (
    <Lively entering={useMotion().pop} style={[styles.tag, { backgroundColor: fill }]}>
      <Text size={9} weight="bold" style={{ color: ink }}>
        {text}
      </Text>
    </Lively>
  );
}

/**
 * Each back is 16 wide and pulled 9 to the left, so the next one starts 7 further on. The left
 * padding of 9 makes up for the first pull, and 8 backs take 9 + 8 × 7 = 65.
 */
const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    maxWidth: '100%',
    minHeight: 26,
    paddingHorizontal: 8,
    borderRadius: 13,
    borderWidth: 1.5,
  },
  name: { flexShrink: 1 },
  dealer: {
    width: 15,
    height: 15,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GOLD,
  },
  backs: { flexDirection: 'row', height: 23, paddingLeft: 9 },
  back: {
    width: 16,
    height: 23,
    marginLeft: -9,
    borderRadius: 3,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.5)',
  },
  tags: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 3 },
  // A second line would lie under the trick.
  wide: { width: 260 },
  tag: { borderRadius: 6, paddingHorizontal: 5, paddingVertical: 1.5 },
});
