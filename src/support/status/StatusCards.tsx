/*
 * Draws the parts of a status page: a summary with a round badge, a card for a component with its
 * cells by day, and a card for an incident. They fetch nothing and keep no state; the report's
 * data comes in as props. The badge and the cells take their colours from stateColor, so a state
 * looks the same in both.
 */
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { formatDate, MOMENT } from '@/core/time/dates';
import { PlainText } from '@/design/controls/PlainText';
import { useMeasures } from '@/design/publication/store';
import { startsRightToLeft } from '@/design/scripts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { type Incident, type StatusComponent, type StatusOverview, stateColor, withUptime } from './report';

const moment = (time: string) => formatDate(time, undefined, MOMENT);
/**
 * One line for a status and its time, used for an incident with its start and for an update with
 * its creation.
 */
const since = (status: string, time: string) => dotted(status, moment(time));

interface HeroProps extends Pick<StatusOverview, 'overall' | 'lastCheckedAt'> {
  /**
   * Optional here though the overview requires it, because a StatusReport is partial. A missing
   * value counts as available: only an explicit false replaces the detail with the notice.
   */
  available?: boolean;
}

/**
 * Any state but "operational" gets the exclamation mark, "unknown" included. The time is left out
 * when it is missing or empty, and is aligned by the direction of the headline, so that both start
 * on the same side.
 */
export function Hero({ overall: { state, headline, detail }, available, lastCheckedAt }: HeroProps) {
  const measure = useMeasures('status', 'detail');
  const size = measure('heroSize');
  // A radius of half the side makes the square a circle: a size of 56 gives 28. The size is a
  // measure read at render, so this can't sit in the stylesheet.
  const badge = { width: size, height: size, borderRadius: size / 2, backgroundColor: stateColor(state) };
  return (
    <View style={[styles.hero, { gap: measure('spacing') }]}>
      <View style={[styles.badge, badge]}>
        <PlainText style={styles.sign}>{state === 'operational' ? '✓' : '!'}</PlainText>
      </View>
      <View style={styles.headline}>
        <Text role="heading" size={22} weight="bold" tone="fg">
          {headline}
        </Text>
        <Text size={14} tone="quiet">
          {available === false ? 'Status data is currently unavailable.' : detail}
        </Text>
        {!!lastCheckedAt && (
          <Text size={12} tone="quiet" style={startsRightToLeft(headline) && styles.right}>
            {moment(lastCheckedAt)}
          </Text>
        )}
      </View>
    </View>
  );
}

/**
 * The cells share the width equally, so 30 days and 90 days fill the same bar, in the order they
 * were given. A colour says nothing to a screen reader, hence the label with day and state. The
 * day is also the key, so it must not repeat within a component.
 */
export function ComponentCard({ component }: { component: StatusComponent }) {
  const theme = useZuiTheme();
  return (
    <View style={[styles.component, { backgroundColor: theme.token('bg2') }]}>
      <Text size={16} weight="bold" tone="fg">
        {withUptime(component)}
      </Text>
      <Text size={13} tone="quiet">
        {component.description}
      </Text>
      <View role="group" aria-label={component.state} style={styles.bar}>
        {component.cells.map(({ day, state }) => (
          <View
            key={day}
            role="img"
            aria-label={`${day}: ${state}`}
            style={[styles.cell, { backgroundColor: stateColor(state) }]}
          />
        ))}
      </View>
    </View>
  );
}

interface IncidentCardProps {
  incident: Incident;
  withUpdates: boolean;
  onPress(): void;
}

/**
 * The whole card is one button, the updates included. They are drawn in the order of the array,
 * without sorting; with withUpdates false, only the title and the line with status and start
 * remain.
 */
export function IncidentCard({ incident, withUpdates, onPress }: IncidentCardProps) {
  const theme = useZuiTheme();
  return (
    <Tap role="button" onPress={onPress} style={[styles.incident, { backgroundColor: theme.token('bg2') }]}>
      <Text size={18} weight="bold" tone="fg">
        {incident.title}
      </Text>
      <Text size={13} tone="quiet">
        {since(incident.status, incident.startedAt)}
      </Text>
      {withUpdates &&
        incident.updates.map(({ id, status, createdAt, body }) => (
          <View key={id} style={styles.update}>
            <Text size={13} weight="bold" tone="quiet">
              {since(status, createdAt)}
            </Text>
            <Text size={16} tone="fg" style={styles.body}>
              {body}
            </Text>
          </View>
        ))}
    </Tap>
  );
}

/**
 * The flex of the headline holds long text to the room beside the badge, where it wraps instead of
 * running off the edge.
 */
const styles = StyleSheet.create({
  hero: { flexDirection: 'row', alignItems: 'center' },
  badge: { alignItems: 'center', justifyContent: 'center' },
  sign: { fontSize: 26, fontWeight: '700', color: '#FFFFFF' },
  headline: { flex: 1, gap: 2 },
  right: { textAlign: 'right' },
  component: { padding: 12, gap: 8, borderRadius: 12 },
  bar: { height: 28, flexDirection: 'row', gap: 2 },
  cell: { flex: 1, borderRadius: 2 },
  incident: { padding: 16, gap: 8, borderRadius: 16 },
  update: { marginTop: 8, gap: 4 },
  body: { lineHeight: 24 },
});
