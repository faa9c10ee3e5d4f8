/*
 * Offers a choice of one among several labels, drawn either as a single capsule or as separate
 * pills. The parent holds the selection: a press only reports an index, and the look changes when
 * `selected` comes back changed. The full-size capsule also watches its own room. Each segment has
 * elastic slack on both sides of its label, and when a measured slack has shrunk to nothing, the
 * labels of all segments take the smaller size.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { useMeasured } from '@/platform/views/measured';
import { useZuiTheme, ZuiSurface, zuiPress } from '../theme';
import { type ZuiMetrics, zuiMetricsWith } from './metrics';
import { IN_LITTLE_ROOM, PlainText } from './PlainText';

export interface ZuiSegmentedProps {
  /** The labels, in the reader's language and all different. */
  options: readonly string[];
  /**
   * An index into `options`; one outside it leaves every segment unselected.
   */
  selected: number;
  /**
   * Called on each press, also on that of the segment already selected.
   */
  onChange: (index: number) => void;
  /** One capsule in place of separate pills; it takes no metrics. */
  capsule?: boolean;
  /**
   * Read by the capsule only: it stretches to the full width with small labels, and needs no
   * slack.
   */
  compact?: boolean;
  metrics?: Partial<ZuiMetrics<'segmented'>>;
}

export function ZuiSegmented({ capsule = false, ...props }: ZuiSegmentedProps) {
  return capsule ? <Capsule {...props} /> : <Pills {...props} />;
}

function Capsule({ options, selected, onChange, compact = false }: ZuiSegmentedProps) {
  const theme = useZuiTheme();
  // Goes one way only. Labels at 13 leave room for the slack to grow again, so a way back to 16
  // would make the two sizes alternate.
  const [cramped, setCramped] = useState(false);
  return (
    <View
      role="tablist"
      style={[
        styles.capsule,
        compact ? styles.stretched : styles.natural,
        { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') },
      ]}
    >
      {options.map((label, index) => (
        <Tap
          key={label}
          role="tab"
          selected={index === selected}
          margin={{ y: 7 }}
          onPress={() => onChange(index)}
          style={[
            styles.segment,
            compact ? styles.compactSegment : styles.fullSegment,
            index === selected && { backgroundColor: theme.token('bg4') },
          ]}
          pressedStyle={{ opacity: 0.76 }}
        >
          {!compact && <Slack usedUp={() => setCramped(true)} />}
          <PlainText
            {...IN_LITTLE_ROOM}
            style={{
              flexShrink: 1,
              fontSize: compact || cramped ? 13 : 16,
              fontWeight: '600',
              color: theme.token('fg'),
            }}
          >
            {label}
          </PlainText>
          {!compact && <View style={styles.slack} />}
        </Tap>
      ))}
    </View>
  );
}

/** Once the insets have given all they can, the labels take the compact size. */
function Slack({ usedUp }: { usedUp(): void }) {
  // Slack is 8 wide at rest. A width under 1 with its height of 1 intact means the segment is
  // squeezed; 0 by 0 means only that nothing is laid out.
  const measured = useMeasured(({ width, height }) => {
    // A hidden screen has no height either.
    if (width < 1 && height > 0) usedUp();
  });
  return <View {...measured} style={styles.slack} />;
}

function Pills({ options, selected, onChange, metrics }: ZuiSegmentedProps) {
  const theme = useZuiTheme();
  // Metrics reach the pills alone; the capsule's sizes are fixed in its styles.
  const m = zuiMetricsWith('segmented', metrics);
  return (
    <View role="tablist" style={[styles.pills, { gap: m.spacing }]}>
      {options.map((label, index) => {
        const active = index === selected;
        // Picks the surface. If its spec has no line, `lineless` pads by 1 in its place, so that
        // selecting a pill does not nudge its neighbours.
        const role = active ? 'prominent' : 'control';
        return (
          <Tap
            key={label}
            role="tab"
            selected={active}
            onPress={() => onChange(index)}
            pressedStyle={zuiPress(true, m.pressScale, m.pressOpacity)}
          >
            <ZuiSurface role={role} radius={m.cornerRadius} style={!theme.spec(role).line && styles.lineless}>
              <View style={[styles.pill, { minHeight: m.height, paddingHorizontal: m.paddingH }]}>
                <PlainText
                  style={{
                    fontSize: m.fontSize,
                    fontWeight: active ? '700' : '600',
                    color: active ? theme.ink('prominent') : theme.token('quiet'),
                  }}
                >
                  {label}
                </PlainText>
              </View>
            </ZuiSurface>
          </Tap>
        );
      })}
    </View>
  );
}

/**
 * Shrinking is shared out by `flexShrink` times width. With a label 100 wide and two slacks of 8,
 * the weights are 100 against 1,600,000, so the slack gives practically all of the first 16 before
 * the label loses anything visible.
 */
const styles = StyleSheet.create({
  capsule: { flexDirection: 'row', borderRadius: 999, borderWidth: 1 },
  natural: { alignSelf: 'center', maxWidth: '100%', flexShrink: 1, padding: 4 },
  stretched: { alignSelf: 'stretch', padding: 3 },
  segment: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', borderRadius: 999 },
  fullSegment: { flexShrink: 1, minHeight: 36, paddingHorizontal: 8 },
  /** The rest of a segment's side inset. Where room is short it gives way, long before the label does. */
  slack: { width: 8, height: 1, flexShrink: 100_000 },
  /** As wide as its label asks, and a share of what is left. */
  compactSegment: { flexGrow: 1, flexShrink: 1, minHeight: 30, paddingHorizontal: 6 },
  pills: { flexDirection: 'row' },
  /** Keeps a pill's size when its selection takes the line away. */
  lineless: { padding: 1 },
  pill: { justifyContent: 'center' },
});
