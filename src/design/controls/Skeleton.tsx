/*
 * Draws the placeholder shapes that stand in for content while it loads. Skeleton turns a kind
 * into a shape through shapeOf and hands one faint tint of the theme's foreground down by context,
 * where Block reads it, so no shape passes a colour along. Larger shapes are put together from
 * Block, Circle, Row and Tiles. Widths vary by the remainder of an index and not by chance, so
 * another render draws the same outline.
 */
import { createContext, type ReactNode, useContext } from 'react';
import { type DimensionValue, View, type ViewStyle } from 'react-native';
import { useZuiTheme } from '../theme';

export type LoadingKind =
  'blank' | 'inline' | 'list' | 'feed' | 'post' | 'profile' | 'grid' | 'posters' | 'pack' | 'about';

/**
 * A Block drawn outside Skeleton's provider keeps its room but shows nothing.
 */
const Fill = createContext('transparent');

interface BlockProps {
  width?: DimensionValue;
  height?: DimensionValue;
  radius?: number;
  style?: ViewStyle;
}

/**
 * The caller's style comes last and wins over the named props: Tiles passes a borderRadius of 16
 * for a pack, which replaces the default 5.
 */
function Block({ width, height = 10, radius = 5, style }: BlockProps) {
  return <View style={[{ width, height, borderRadius: radius, backgroundColor: useContext(Fill) }, style]} />;
}

const Circle = ({ size, style }: { size: number; style?: ViewStyle }) => (
  <Block width={size} height={size} radius={size / 2} style={style} />
);

const Row = ({ gap, children }: { gap: number; children: ReactNode }) => (
  <View style={{ flexDirection: 'row', alignItems: 'center', gap }}>{children}</View>
);

/**
 * Remainders by 2 and by 3 make the rows look uneven: row 0 gets 58% over 68%, row 1 gets 46% over
 * 82%. The pattern repeats after six rows, which is as many as the list draws.
 */
function AvatarRow({ row, lines }: { row: number; lines: 1 | 2 }) {
  return (
    <View style={{ paddingHorizontal: 16, paddingVertical: 10 }}>
      <Row gap={12}>
        <Circle size={34} />
        <View style={{ flex: 1, gap: 7 }}>
          <Block width={row % 2 ? '46%' : '58%'} />
          {lines === 2 && <Block width={row % 3 ? '82%' : '68%'} height={9} />}
        </View>
      </Row>
    </View>
  );
}

/**
 * The bubble's start margin of 44 is the circle's 34 plus the gap of 10, so it lines up with the
 * name above; change them together. Only a card whose remainder by 3 is 1 holds a picture: of the
 * feed's four, that is card 1.
 */
function PostCard({ card }: { card: number }) {
  const theme = useZuiTheme();
  return (
    <View style={{ paddingHorizontal: 16, paddingVertical: 12, gap: 10 }}>
      <Row gap={10}>
        <Circle size={34} />
        <Block width={card % 2 ? '40%' : '52%'} />
      </Row>
      <View
        style={{
          marginStart: 44,
          borderRadius: 16,
          padding: 14,
          gap: 8,
          backgroundColor: theme.alpha('fg', 0.05),
        }}
      >
        <Block width="90%" />
        <Block width={card % 2 ? '64%' : '76%'} />
        {card % 3 === 1 && <Block width="100%" height={150} radius={12} />}
      </View>
    </View>
  );
}

/**
 * Places count from 0, and callers use them as keys too, which suits a list that never changes its
 * order.
 */
const times = (count: number, draw: (place: number) => ReactNode) =>
  Array.from({ length: count }, (_, place) => draw(place));

/**
 * Three tiles take 91.5% of the width and leave 8.5% for two gaps, while a fourth would need 122%
 * and wraps. With a gap of 10 that needs a width of about 236 points; below it only two fit in a
 * row. The height is "auto" because Block's default of 10 would otherwise overrule the tile's
 * aspectRatio.
 */
const Tiles = ({ gap, tile }: { gap: number; tile: ViewStyle }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap }}>
    {times(9, (place) => (
      <Block key={place} width="30.5%" height="auto" style={tile} />
    ))}
  </View>
);

function Post() {
  return (
    <View style={{ padding: 16, gap: 12 }}>
      <Row gap={10}>
        <Circle size={40} />
        <View style={{ flex: 1, gap: 6 }}>
          <Block width="44%" height={11} />
          <Block width="28%" height={9} />
        </View>
      </Row>
      <Block width="94%" height={12} />
      <Block width="86%" height={12} />
      <Block width="58%" height={12} />
      <Block width="100%" height={220} radius={14} />
      <AvatarRow row={0} lines={2} />
      <AvatarRow row={1} lines={2} />
    </View>
  );
}

/**
 * The margin of -40 lifts the 80-point circle by half its size, so it straddles the lower edge of
 * the cover. The fill is translucent, so an opaque disc in the background colour lies under the
 * circle and keeps that edge from showing through.
 */
function Profile() {
  const theme = useZuiTheme();
  return (
    <View>
      <View style={{ height: 180, backgroundColor: theme.alpha('fg', 0.06) }} />
      <View style={{ alignItems: 'center', gap: 10, marginTop: -40 }}>
        <View style={{ borderRadius: 40, backgroundColor: theme.token('bg') }}>
          <Circle size={80} style={{ borderWidth: 3, borderColor: theme.token('bg') }} />
        </View>
        <Block width={140} height={14} radius={7} />
        <Block width={90} />
      </View>
      <View style={{ marginTop: 16 }}>
        {times(3, (card) => (
          <PostCard key={card} card={card} />
        ))}
      </View>
    </View>
  );
}

const Pack = () => (
  <View style={{ paddingHorizontal: 14, gap: 14 }}>
    <Row gap={12}>
      <Block width={56} height={56} radius={12} />
      <View style={{ flex: 1, gap: 8 }}>
        <Block width="60%" height={12} />
        <Block width="34%" height={9} />
      </View>
    </Row>
    <Tiles gap={8} tile={{ aspectRatio: 1, borderRadius: 16 }} />
  </View>
);

/** Three to a row, each over a title of two lines and its year. */
const Posters = () =>
  times(3, (row) => (
    <View key={row} style={{ flexDirection: 'row', gap: 12, paddingBottom: 20 }}>
      {times(3, (place) => (
        <View key={place} style={{ flex: 1 }}>
          <Block height="auto" radius={12} style={{ aspectRatio: 2 / 3 }} />
          <View style={{ height: 65, paddingTop: 13, gap: 8 }}>
            <Block width="86%" />
            <Block width="40%" height={9} />
          </View>
        </View>
      ))}
    </View>
  ));

const About = () => (
  <View style={{ alignItems: 'center', gap: 10 }}>
    <Circle size={72} />
    <Block width={130} height={14} radius={7} />
    <Block width={90} />
    <Block width={170} />
  </View>
);

function shapeOf(kind: LoadingKind): ReactNode {
  switch (kind) {
    case 'blank':
      return null;
    case 'inline':
      return <AvatarRow row={0} lines={1} />;
    case 'feed':
      return times(4, (card) => <PostCard key={card} card={card} />);
    case 'post':
      return <Post />;
    case 'profile':
      return <Profile />;
    case 'grid':
      return (
        <View style={{ padding: 16 }}>
          <Tiles gap={10} tile={{ aspectRatio: 2 / 3, borderRadius: 10 }} />
        </View>
      );
    case 'posters':
      return <Posters />;
    case 'pack':
      return <Pack />;
    case 'about':
      return <About />;
    // Serves 'list', and also any kind added to LoadingKind without a case of its own, with no
    // complaint from the type checker.
    default:
      return times(6, (row) => <AvatarRow key={row} row={row} lines={2} />);
  }
}

/** The outline of the content that is coming. */
export function Skeleton({ kind }: { kind: LoadingKind }) {
  return <Fill.Provider value={useZuiTheme().alpha('fg', 0.09)}>{shapeOf(kind)}</Fill.Provider>;
}
