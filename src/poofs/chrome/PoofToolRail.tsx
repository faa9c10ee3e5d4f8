/*
 * Draws a column of tools on a black tab, with a toggle that unfolds further ones. The number of
 * tools shown and the window's height give one set of measures, and the outline, the tools and the
 * toggle all take their sizes from it, so they shrink together. The tools come ready-made from the
 * parent, each with its own action; the only state kept here is whether the rail is unfolded. The
 * wrappers let touches through, so the photo beside and between the tools can still be reached.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Circle, Path, Svg } from '@/platform/views/svg';
import { type PoofTool, type RailMeasures, railMeasures, railOutline } from './rail';

/**
 * Handed out by position in the column and repeated after the third, so the fourth tool has the
 * first colour again.
 */
const ARC_COLORS = ['#59D9FF', '#CC9EFF', '#73F2B3'];
/** How far a tool answers beyond its left edge, and above and below. */
const REACH = { left: 8, vertical: 3 };
/**
 * Takes a drawing or the toggle out of the layout, so that it can lie under or over its neighbours
 * without pushing them.
 */
const FLOATING = { position: 'absolute' } as const;

interface PoofToolRailProps {
  tools: PoofTool[];
  /** Folded away behind the toggle. */
  more: PoofTool[];
  disabled?: boolean;
  /** For a while: it comes back as it was. */
  hidden?: boolean;
}

/** The black tab on the right edge of the camera and the editor. */
export function PoofToolRail({ tools, more, disabled = false, hidden = false }: PoofToolRailProps) {
  const [expanded, setExpanded] = useState(false);
  // The further tools come last, so unfolding leaves the order and the ring colours of the others
  // as they were. The longer list also goes into the measures, so the whole rail may become
  // smaller when it unfolds.
  const shown = expanded ? [...tools, ...more] : tools;
  const m = railMeasures(shown.length, useWindowDimensions().height);
  // Half the allowance lies above the tab and half below, which keeps the tab itself centred on
  // the edge while the toggle hangs over its bottom.
  const top = m.allowance / 2;
  // Stands after the hooks, which must run in the same order at every render. Giving null here,
  // instead of unmounting the rail, is what keeps `expanded` for its return.
  if (hidden) return null;
  // Each tool is 3 points taller at its top and bottom than it is drawn, so the padding gives back
  // 3 and the gap 6. At full size the gap of about 19.5 becomes 13.5, and the tools look as far
  // apart as the measures say.
  const column = { paddingTop: top + m.flare + m.above - REACH.vertical, gap: m.gap - 2 * REACH.vertical };
  return (
    <View style={styles.edge}>
      <View style={[styles.passing, column, { width: m.width + REACH.left, height: m.body + m.allowance }]}>
        <View style={[styles.body, { top }]}>
          <Svg width={m.width} height={m.body}>
            <Path d={railOutline(m)} fill="#000000" />
          </Svg>
        </View>
        {shown.map((tool, place) => (
          // Each tap renames what goes from one look or number of seconds to the next: quick ones would not be heard.
          <EveryTapCounts key={tool.id} value>
            <Tool tool={tool} color={ARC_COLORS[place % ARC_COLORS.length]} m={m} disabled={disabled} />
          </EveryTapCounts>
        ))}
        <Toggle m={m} expanded={expanded} disabled={disabled} onPress={() => setExpanded(!expanded)} />
      </View>
    </View>
  );
}

function Tool({
  tool,
  color,
  m,
  disabled,
}: {
  tool: PoofTool;
  color: string;
  m: RailMeasures;
  disabled: boolean;
}) {
  // An arc of 0 still wins over `isSet` and leaves the ring without colour, since only a missing
  // arc falls through.
  const share = tool.arc ?? (tool.isSet ? 1 : 0);
  const middle = m.ring / 2;
  // Half the track's width comes off the radius, or the stroke would be cut at the edge of its
  // box. At full size that is 13.64 - 1.81 = 11.83, and about 74.3 around. A share of 0.5 then
  // draws a dash of 37.2 and a gap of 74.3, too long for a second dash to begin. The turn by -90
  // degrees starts the arc at the top.
  const circle = { cx: middle, cy: middle, r: middle - m.track / 2, fill: 'none' };
  const around = 2 * Math.PI * circle.r;
  return (
    <Tap
      role="button"
      label={tool.accessibilityLabel ?? tool.label}
      disabled={disabled || tool.disabled}
      onPress={tool.run}
      style={[
        styles.centered,
        { height: m.tool + 2 * REACH.vertical, paddingLeft: REACH.left, gap: m.labelGap },
      ]}
      pressedStyle={styles.pressed}
    >
      <View style={[styles.centered, { width: m.ring, height: m.ring }]}>
        <Svg width={m.ring} height={m.ring} style={FLOATING}>
          <Circle {...circle} stroke="#FFFFFF" strokeOpacity={0.16} strokeWidth={m.track} />
          {share > 0 && (
            <Circle
              {...circle}
              stroke={color}
              strokeWidth={m.arc}
              strokeLinecap="round"
              strokeDasharray={share < 1 ? `${share * around} ${around}` : undefined}
              transform={`rotate(-90 ${middle} ${middle})`}
            />
          )}
        </Svg>
        <Icon name={tool.icon} size={m.icon} color="#FFFFFF" />
      </View>
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.7}
        size={m.label}
        style={[styles.label, { width: m.width, lineHeight: m.labelBox }]}
      >
        {tool.label}
      </Text>
    </Tap>
  );
}

interface ToggleProps {
  m: RailMeasures;
  expanded: boolean;
  disabled: boolean;
  onPress(): void;
}

function Toggle({ m, ...tap }: ToggleProps) {
  const { copy } = useCopy();
  // At full size the drawing is about 35 points wide within a touch target of 44. Its own numbers
  // are in a box of 40 by 40 and scale with it. The stroke's gap of 107 is a little more than the
  // circle's 106.8, so just one arc shows, in the upper right quarter.
  const side = 1.22 * m.allowance;
  // The toggle's centre lies on the tab's bottom line, one flare in from the right edge. That is
  // also the centre of the outline's lower hollow, so the hollow curves evenly around the toggle
  // at every scale.
  const place = { right: m.flare - m.toggle / 2, top: m.allowance / 2 + m.body - m.toggle / 2 };
  return (
    <Tap
      {...tap}
      role="button"
      label={tap.expanded ? copy('Fewer tools', 'أدوات أقل') : copy('More tools', 'أدوات أكثر')}
      margin={6}
      style={[styles.centered, FLOATING, place, { width: m.toggle, height: m.toggle }]}
    >
      <Svg width={side} height={side} viewBox="0 0 40 40" style={FLOATING}>
        <Circle
          cx={20}
          cy={20}
          r={17}
          fill="none"
          stroke="#000000"
          strokeWidth={4.6}
          strokeLinecap="round"
          strokeDasharray="22.4 107"
          transform="rotate(-83 20 20)"
        />
        <Circle cx={20} cy={20} r={12.8} fill="#000000" />
      </Svg>
      <View>
        <Icon name={tap.expanded ? 'chevron-up' : 'chevron-down'} size={m.chevron} color="#FFFFFF" />
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  edge: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  passing: { pointerEvents: 'box-none' },
  body: { position: 'absolute', right: 0, pointerEvents: 'none' },
  centered: { alignItems: 'center', justifyContent: 'center' },
  label: { color: '#FFFFFF', textAlign: 'center', fontVariant: ['tabular-nums'] },
  pressed: { opacity: 0.65 },
});
