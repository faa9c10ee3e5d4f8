/*
 * Shows the published entries of one section, fetched from the server. The section decides both
 * the request and the page title, and each entry of the answer becomes a card. Error, spinner and
 * list are decided separately, so an error can stand above entries that are already held.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { dotted } from '@/core/dotted';
import { formatDate } from '@/core/time/dates';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import type { ContentEntry, ContentFeed, ContentSection } from './content';

/** What the makers have to say: their announcements, or their roadmap. */
export function ContentScreen({ section }: { section: ContentSection }) {
  // The section is part of the address, so each of the two has its own request. It needs no
  // escaping, because its type allows just two plain words.
  const { data, error, loading, reload } = useRemote<ContentFeed>(`/api/mobile/content?section=${section}`);
  return (
    <Page title={section === 'announcements' ? 'Announcements' : 'Roadmap'}>
      <ScrollView contentContainerStyle={styles.content}>
        {error && <Notice message={error} retry={reload} />}
        {loading && !data && <Loading />}
        {data?.entries.map((entry) => (
          <EntryCard key={entry.id} entry={entry} />
        ))}
        {data?.entries.length === 0 && <Empty message="Nothing published yet." />}
      </ScrollView>
    </Page>
  );
}

/**
 * Title, authorName and status may be missing from an entry. The double negation turns an empty
 * title into false, since React Native can't place a bare string in a View.
 */
function EntryCard({ entry: { title, body, authorName, status, createdAt } }: { entry: ContentEntry }) {
  const theme = useZuiTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.token('bg2') }]}>
      {!!title && (
        <Text role="heading" size={21} weight="bold" tone="fg">
          {title}
        </Text>
      )}
      <Text size={16} tone="fg" style={styles.body}>
        {body}
      </Text>
      <Text size={12} tone="quiet">
        {dotted(authorName, status, formatDate(createdAt, undefined, {}))}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  content: { padding: 20, gap: 16 },
  card: { padding: 20, gap: 12, borderRadius: 20 },
  body: { lineHeight: 24 },
});
