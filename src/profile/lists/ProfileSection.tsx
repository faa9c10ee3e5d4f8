/*
 * Fetches one section of a profile and draws it as a scrolling page. `ProfileSection` builds the
 * address and passes the whole answer to `Blocks`, which is not told which section was asked for:
 * it draws the parts that are present, in a fixed order. The loading mark appears only while there
 * is no data, so a refresh does not cover what is already shown.
 */
import { useRouter } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { dotted } from '@/core/dotted';
import { howMany } from '@/core/howMany';
import { mediaUrl } from '@/core/mediaUrls';
import { formatDate } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { type ProfileSectionPage, profilePath } from '../profile';

/**
 * A section without an entry is titled 'Activity' by the caller. Being a `Map`, it finds nothing
 * for inherited names such as 'constructor', which a plain object would.
 */
const TITLES = new Map([
  ['circles', 'In Inner Circles'],
  ['watching', 'Watching'],
  ['badges', 'Stats'],
  ['followers', 'Followers'],
  ['following', 'Following'],
]);

const SHORT_DATE = {};

/** A list behind one of a profile's counters or menu entries. It draws whichever parts the answer holds. */
export function ProfileSection({ handle, section }: { handle: string; section: string }) {
  // `section` is encoded so that it stays one path segment: 'a/b' becomes 'a%2Fb'. `profilePath`
  // already encodes the handle, so doing it here as well would encode it twice.
  const { data, loading, error, reload, refresh } = useRemote<ProfileSectionPage>(
    `${profilePath(handle)}/sections/${encodeURIComponent(section)}`,
  );
  useRefreshWhenShown(refresh);
  return (
    <Page title={TITLES.get(section) ?? 'Activity'}>
      <ScrollView contentContainerStyle={styles.column}>
        {loading && !data && <Loading kind="list" />}
        {!!error && <Notice message={error} retry={reload} />}
        {data && <Blocks {...data} />}
      </ScrollView>
    </Page>
  );
}

/**
 * Missing lists default to empty and draw nothing. `people` has no default on purpose: absent
 * means this is no list of people, while an empty array means there are none and gets its own
 * message.
 */
function Blocks({
  locked,
  people,
  hidden = 0,
  rank,
  watching = [],
  badges = [],
  activity = [],
}: ProfileSectionPage) {
  const router = useRouter();
  // The border colour depends on the theme, so it cannot live in the static stylesheet. React
  // Native flattens nested style arrays with later entries winning, so in a person's row
  // `styles.person` replaces the gap of 2 with 12 and centres the items.
  const ruled = [styles.ruled, { borderBottomColor: useZuiTheme().token('border') }];
  // An empty `people` array is still truthy, so "No one yet." and "Nothing here yet." never appear
  // together.
  const isBare = !locked && !people && watching.length + badges.length + activity.length === 0;
  // Some parts have fallbacks. A missing or zero rank reads "Unranked"; an unearned badge with
  // progress 3 and threshold 10 reads "3 / 10"; an activity of type 'friend_added' without detail
  // reads "friend added". Titles are keyed by kind and id, because a movie and a show may both
  // have id 7, and the id becomes a string for the route.
  return (
    <>
      {locked && <Notice message="This profile is private." />}
      {people?.map(({ id, username, displayName, name, avatarUrl, image }) => (
        <Tap
          key={id}
          role="button"
          onPress={() => router.push({ pathname: '/profile/[handle]', params: { handle: username || id } })}
          style={[ruled, styles.person]}
        >
          <ZuiAvatar
            silent
            name={displayName || name}
            imageUri={mediaUrl(avatarUrl || image)}
            metrics={{ size: 40 }}
          />
          <View style={styles.names}>
            <Text size={15} weight="semibold" tone="fg" numberOfLines={1}>
              {displayName || name}
            </Text>
            {!!username && <Text size={12} tone="quiet">{`@${username}`}</Text>}
          </View>
        </Tap>
      ))}
      {hidden > 0 && <Text size={13} tone="quiet" style={styles.centered}>{`+${hidden} more`}</Text>}
      {people?.length === 0 && hidden === 0 && <Empty figure="inbox" message="No one yet." />}
      {rank && (
        <Text size={21} weight="bold" tone="fg">
          {`${rank.rank ? `#${rank.rank}` : 'Unranked'} · ${howMany(rank.points, 'point')}`}
        </Text>
      )}
      {watching.map(({ kind, targetId, title }) => (
        <Action
          key={`${kind}-${targetId}`}
          quiet
          label={title}
          onPress={() =>
            router.push({ pathname: '/title/[kind]/[id]', params: { kind, id: String(targetId) } })
          }
        />
      ))}
      {badges.map(({ id, name, description, earnedAt, progress, threshold }) => (
        <View key={id} style={ruled}>
          <Text size={17} weight="bold" tone="fg">
            {name}
          </Text>
          <Text size={14} tone="quiet">
            {description}
          </Text>
          <Text size={13} tone="quiet">
            {earnedAt ? 'Earned' : `${progress} / ${threshold}`}
          </Text>
        </View>
      ))}
      {activity.map(({ id, type, detail, createdAt, points }) => (
        <View key={id} style={ruled}>
          <Text size={16} weight="semibold" tone="fg">
            {detail || type.replaceAll('_', ' ')}
          </Text>
          <Text size={13} tone="quiet">
            {dotted(formatDate(createdAt, undefined, SHORT_DATE), howMany(points, 'point'))}
          </Text>
        </View>
      ))}
      {isBare && <Empty message="Nothing here yet." />}
    </>
  );
}

const styles = StyleSheet.create({
  column: { padding: 18, gap: 12 },
  ruled: { gap: 2, paddingBottom: 12, borderBottomWidth: StyleSheet.hairlineWidth, alignItems: 'flex-start' },
  person: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 64 },
  names: { flex: 1, alignItems: 'flex-start' },
  centered: { textAlign: 'center' },
});
