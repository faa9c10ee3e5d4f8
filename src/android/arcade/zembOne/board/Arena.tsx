/*
 * Draws the middle of the table: the draw pile and the discards side by side, with a ring behind
 * them and a banner line over them. It all comes from the table state passed in, and a tap on the
 * pile goes back through the caller's callback. The one thing remembered here is which card was on
 * top before, since that gives both the card shown underneath and the short flash after a play. A
 * pending draw stack takes the banner before any flash.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import { Tap } from '@/platform/touch/tap';
import { Circle, Path, Svg } from '@/platform/views/svg';
import { SmallPrint } from '../../cards/SmallPrint';
import { GOLD, Lively, ON_GOLD, RED, useArcadeCopy, useMotion } from '../../ui';
import { cardNamed, type ZembOneCard } from '../cards';
import type { ZembOneView } from '../view';
import { ONE_TINT, tiltOf } from './looks';
import { OneBack, OneCard } from './OneCard';

/**
 * How long the word for a skip or reverse stays up, in milliseconds.
 */
const FLASH_MS = 1150;
const LANDING = [
  { at: 0, opacity: 0, scale: 1.4, rotate: -16 },
  { at: 0.4, opacity: 1, scale: 1.15, rotate: -7 },
  { at: 1, opacity: 1, scale: 1, rotate: 0 },
];
/**
 * Offsets of the blank backs under the face of the pile. The tops also serve as React keys, so
 * they must differ from one another.
 */
const UNDER_PILE = [
  { left: 6.4, top: 0 },
  { left: 4.2, top: 2.6 },
  { left: 2, top: 5.2 },
];

/** The card that the top one covered, and for a moment the value of a card that has just been played. */
function useDiscards(top: ZembOneCard | null) {
  // Starts from the card already on top, so opening a table in mid-game shows no covered card and
  // no flash.
  const [seen, setSeen] = useState({ top, covered: null as ZembOneCard | null, fresh: false });
  // Set during render, so React renders again with the new pair before it draws the children, and
  // no frame shows the new card without the one it covered. Comparing ids ends the loop: after the
  // update both are equal. A new state object with the same top card changes nothing.
  if (seen.top?.id !== top?.id) setSeen({ top, covered: seen.top, fresh: true });
  // Clears the flash alone. The covered card must stay under the top one, so the update spreads
  // the held value and touches nothing else.
  useAfter(top?.id, FLASH_MS, () => seen.fresh && setSeen((held) => ({ ...held, fresh: false })));
  return { covered: seen.covered, flash: seen.fresh ? top?.value : undefined };
}

interface ArenaProps {
  state: ZembOneView;
  mayDraw: boolean;
  onDraw(): void;
}

/** The two piles inside the ring that shows colour and direction. */
export function Arena({ state, mayDraw, onDraw }: ArenaProps) {
  // Without a deal animation the top card is simply laid down. The same goes for a card that
  // covered nothing, as there is no pile for it to land on.
  const { deal } = useMotion();
  const { ar, plain } = useArcadeCopy();
  const { topCard } = state;
  const { covered, flash } = useDiscards(topCard);
  // The covered card is turned nine degrees further left than its own tilt. Tilts run from -5 to
  // 5, so it lies between -14 and -4 degrees and its corners show beneath the top card. The top
  // card is keyed by id, so a new one mounts afresh and lands.
  return (
    <View style={styles.arena}>
      <Ring color={ONE_TINT[state.activeColor]} direction={state.direction} />
      <DrawPile state={state} mayDraw={mayDraw} onDraw={onDraw} />
      <View
        accessible
        role="img"
        aria-label={
          topCard ? (ar ? plain(...cardNamed(topCard)) : `${topCard.color} ${topCard.value}`) : undefined
        }
        testID="discards"
        style={styles.discards}
      >
        {covered && (
          <View
            style={[
              styles.covered,
              { transform: [{ scale: 0.93 }, { rotate: `${tiltOf(covered) - 9}deg` }] },
            ]}
          >
            <OneCard card={covered} large dimmed />
          </View>
        )}
        {topCard && (
          <Keyframes key={topCard.id} running={!!deal && !!covered} frames={LANDING} duration={180}>
            <View style={{ transform: [{ rotate: `${tiltOf(topCard)}deg` }] }}>
              <OneCard card={topCard} large playable />
            </View>
          </Keyframes>
        )}
      </View>
      <View aria-live="polite" style={styles.banners}>
        <Shout stack={state.pendingDrawCount} flash={flash} />
      </View>
    </View>
  );
}

/**
 * The view box has its origin in the centre, so each rotation carries an arrow around the ring.
 * The arrows point clockwise as drawn; a direction of -1 mirrors the whole ring and they point the
 * other way. Both props are plain values, so memo skips the redraw while colour and direction stay
 * the same.
 */
const Ring = memo(function Ring({ color, direction }: { color: string; direction: number }) {
  return (
    <View style={[styles.ring, { transform: [{ scaleX: direction }] }]}>
      {/* A little larger than the ring, for the tips of its arrows. */}
      <Svg width={210} height={210} viewBox="-105 -105 210 210" fill="none" stroke={color}>
        <Circle r={96} fill={color} fillOpacity={0.2} strokeWidth={2} strokeDasharray="2 9" opacity={0.4} />
        {[0, 120, 240].map((degrees) => (
          <Path
            key={degrees}
            d="M90 -4L96 4L102 -4"
            transform={`rotate(${degrees})`}
            strokeWidth={2.5}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        ))}
      </Svg>
    </View>
  );
});

/**
 * The face is lit while a stack is pending, even if the viewer may not draw; whether a tap counts
 * depends on mayDraw alone. The lit back measures 78 by 112 inside a border of 2, which makes 82
 * by 116, the size of the unlit one, so the pile does not jump.
 */
function DrawPile({ state: { pendingDrawCount: stack, drawPileCount: left }, mayDraw, onDraw }: ArenaProps) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const [plain, accent] = [token('fg3'), token('accent')];
  return (
    <Tap
      role="button"
      label={copy('Draw, {left} left', 'اسحب، باقي {left}', { left })}
      disabled={!mayDraw}
      onPress={onDraw}
      style={styles.pile}
    >
      {UNDER_PILE.map((place) => (
        <View key={place.top} style={[styles.laid, place]}>
          <OneBack width={82} height={116} tint={plain} mark={false} />
        </View>
      ))}
      {stack > 0 || mayDraw ? (
        <View style={[styles.face, styles.hot, { borderColor: accent }]}>
          <OneBack width={78} height={112} tint={accent} />
        </View>
      ) : (
        <View style={styles.face}>
          <OneBack width={82} height={116} tint={plain} />
        </View>
      )}
      <View style={styles.foot}>
        <SmallPrint>
          <Text
            allowFontScaling={false}
            size={stack ? 12 : 10}
            weight="bold"
            style={{ color: stack ? accent : '#FFFFFF' }}
          >
            {stack ? copy('DRAW {stack}', 'اسحب {stack}', { stack: `+${stack}` }) : copy('DRAW', 'اسحب')}
          </Text>
          <Text allowFontScaling={false} size={10} style={styles.left}>
            {String(left)}
          </Text>
        </SmallPrint>
      </View>
    </Tap>
  );
}

function Shout({ stack, flash }: { stack: number; flash: string | undefined }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { pop } = useMotion();
  // Values without an entry here, such as a number card, give no text and so no banner.
  const flashes: Record<string, string> = {
    skip: copy('SKIPPED!', 'انحرم!'),
    reverse: copy('REVERSED!', 'انعكس!'),
  };
  const text = stack
    ? copy('{stack} STACK!', '{stack} متراكمة!', { stack: `+${stack}` })
    : flash && flashes[flash];
  if (!text) return null;
  // Stacks of +2 and +4 are gold, and from +6 on they are red. The text is also the key of the
  // banner, so growing from +2 to +4 mounts a new one and its entrance runs again.
  const [fill, color] = stack ? [stack < 6 ? GOLD : RED, ON_GOLD] : [token('accent'), token('on-accent')];
  return (
    <Lively key={text} entering={pop} style={[styles.banner, { backgroundColor: fill }]}>
      <Text size={14} weight="bold" style={{ color }}>
        {text}
      </Text>
    </Lively>
  );
}

const styles = StyleSheet.create({
  arena: { height: 210, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 24 },
  ring: { position: 'absolute', inset: 0, alignItems: 'center', pointerEvents: 'none' },
  pile: { width: 90, height: 122, pointerEvents: 'box-only' },
  laid: { position: 'absolute' },
  face: { position: 'absolute', left: 2, top: 5 },
  hot: { borderWidth: 2, borderRadius: 16 },
  foot: { position: 'absolute', left: 2, width: 82, bottom: 5, alignItems: 'center' },
  left: { color: '#FFFFFF', lineHeight: 12 },
  discards: { width: 96, height: 122, alignItems: 'center', justifyContent: 'center' },
  covered: { position: 'absolute', left: 0, top: 7 },
  banners: { position: 'absolute', top: 0, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  banner: { paddingHorizontal: 14, paddingVertical: 6, borderRadius: 16 },
});
