/*
 * Renders one day's releases as a header that can be pressed and, while open, a card with one row
 * for each release. Whether it is open is held by the parent: a press on the header calls
 * onToggle, and the answer comes back as the `open` prop. Each row turns its release into an
 * invite item, which decides the route that the row pushes and is also what the paper-plane button
 * passes up through onInvite.
 */
import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Poster } from '../Poster';
import { titleRoute } from '../title/titleDocument';
import { dayInWords, dayLabel, inviteItem, releaseLine, type WatchInviteItem } from './calendar';
import type { ReleaseEntry } from './watchDesk';

export interface DayGroupProps {
  /**
   * Compared with `today` as text, so both need the zero-padded form: "2026-03-09" sorts before
   * "2026-03-10", while "2026-3-9" would sort after it.
   */
  day: string;
  today: string;
  /**
   * Shown in the order given and keyed by place. Closed, a day with five releases shows the first
   * three posters and the number 5.
   */
  releases: ReleaseEntry[];
  open: boolean;
  onToggle(): void;
  onInvite(item: WatchInviteItem): void;
}

/** The releases of one day, under a header that folds them away. */
export function DayGroup({ day, today, releases, open, onToggle, onInvite }: DayGroupProps) {
  const { token } = useZuiTheme();
  const date = dayInWords(day, useCopy().ar, { weekday: 'long', month: 'long', day: 'numeric' });
  // Shared by the outline of the card and the rules between its rows; the first row has no rule,
  // since the outline already lies above it.
  const line = { borderColor: token('border') };
  return (
    <View>
      <Tap role="button" expanded={open} onPress={onToggle} style={styles.header}>
        <Text size={14} weight="semibold" tone={day === today ? 'accent' : 'quiet'} style={styles.date}>
          {`${date} · ${dayLabel(day, today)}`}
        </Text>
        {!open && (
          <>
            {releases.slice(0, 3).map(({ posterPath }, place) => (
              <Poster key={place} path={posterPath} width={24} style={styles.thumb} />
            ))}
            <Text size={13} weight="semibold" tone="quiet">
              {String(releases.length)}
            </Text>
          </>
        )}
        <Icon name={open ? 'chevron-down' : 'chevron-forward'} size={16} color={token('fg3')} />
      </Tap>
      {open && (
        <View style={[styles.card, line, { backgroundColor: token('bg2') }]}>
          {releases.map((release, place) => (
            <View key={place} style={place > 0 && [styles.ruled, line]}>
              <ReleaseRow release={release} onInvite={onInvite} />
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

function ReleaseRow({ release, onInvite }: Pick<DayGroupProps, 'onInvite'> & { release: ReleaseEntry }) {
  const router = useRouter();
  const { token, alpha } = useZuiTheme();
  // Every kind but 'movie' becomes 'show' here, so the row of an episode is routed as a show. The
  // route, the invite and the icon at the end all read this one item and therefore agree.
  const item = inviteItem(release);
  return (
    <Tap role="link" onPress={() => router.push(titleRoute(item.kind, item.id))} style={styles.row}>
      <Poster path={release.posterPath} width={44} style={styles.poster} />
      <View style={styles.texts}>
        <Text size={17} weight="semibold" tone="fg" numberOfLines={2} style={styles.left}>
          {release.title}
        </Text>
        <Text size={14} tone="quiet" numberOfLines={2} style={styles.leftToRight}>
          {releaseLine(release)}
        </Text>
      </View>
      <Tap
        role="button"
        label="Watch tonight invite"
        margin={6}
        onPress={() => onInvite(item)}
        style={[styles.invite, { backgroundColor: alpha('accent', 0.14) }]}
      >
        <Icon name="paper-plane-outline" size={16} color={token('accent-ink')} />
      </Tap>
      <Icon name={item.kind === 'movie' ? 'film-outline' : 'tv-outline'} size={18} color={token('fg3')} />
    </Tap>
  );
}

/**
 * `date` and `texts` take the spare width, which pushes what follows them to the end of the row.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 36, paddingHorizontal: 4 },
  date: { flex: 1, textAlign: 'left' },
  thumb: { width: 18, height: 24, borderRadius: 4 },
  card: { borderRadius: 22, borderWidth: 1 },
  ruled: { borderTopWidth: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  poster: { width: 46, height: 66, borderRadius: 8 },
  texts: { flex: 1, gap: 2 },
  left: { textAlign: 'left' },
  leftToRight: { writingDirection: 'ltr' },
  invite: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
});
