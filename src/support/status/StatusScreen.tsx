/*
 * Shows the state of the service in three forms: an overview that pages through windows of days,
 * the history of incidents, or a single incident. The props choose the form, the form chooses the
 * query, and the one answer is read for the fields that form needs. History and incidents open as
 * routes of their own, while the page number and the unfolded groups are local state.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { toggled } from '@/core/toggled';
import { Action } from '@/design/controls/Action';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Refresh } from '@/design/controls/Refresh';
import { useMeasures } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { OLDEST_PAGE, type StatusReport, withUptime } from './report';
import { ComponentCard, Hero, IncidentCard } from './StatusCards';

export interface StatusScreenProps {
  /** Of the one incident to show. */
  id?: string;
  /**
   * An id goes before it, both in the query and in the choice of incidents.
   */
  history?: boolean;
}

/** How the service is doing: the overview, the history of incidents, or one of them. */
export function StatusScreen({ id, history = false }: StatusScreenProps) {
  const measure = useMeasures('status', 'detail');
  const router = useRouter();
  // Higher numbers are older, so Older adds one and Newer takes one away. Both are clamped: at 39
  // Older stays at 39, and at 0 Newer stays at 0.
  const [page, setPage] = useState(0);
  // Holds the ids of the open groups, so all start folded. An id rather than a position keeps a
  // group open when another window arrives.
  const [expanded, setExpanded] = useState<string[]>([]);
  // An id of "a/b" gives incident=a%2Fb, the history gives history=true, and neither gives page=0
  // at first. Paging changes the address and so asks for another window.
  const query = id ? `incident=${encodeURIComponent(id)}` : history ? 'history=true' : `page=${page}`;
  const { data, error, loading, reload, refresh } = useRemote<StatusReport>(`/api/mobile/status?${query}`);
  // Coming back to the screen uses refresh; reload is for what the member does by hand, pulling
  // down or retrying.
  useRefreshWhenShown(refresh);

  const isOverview = !id && !history;
  // Before the first answer data is undefined, and the empty object keeps this from throwing.
  // overall has no fallback: without it the overview isn't drawn. The label between the paging
  // buttons takes the first and last of days, so their order matters.
  const { overall, days = [], groups = [], incident } = data ?? {};
  // One list serves all three forms: the single incident in an array, the history, or the open
  // incidents. A missing incident yields undefined, which the last ?? turns into an empty list.
  const incidents = (id ? incident && [incident] : history ? data?.incidents : data?.openIncidents) ?? [];

  // Whether data is there tells a first load from a later one: the first shows Loading, later ones
  // the pull indicator above the content already held.
  return (
    <Page title={history ? 'Incident history' : 'Service status'}>
      <ScrollView
        contentContainerStyle={{ padding: 20, gap: measure('sectionGap') }}
        refreshControl={<Refresh refreshing={loading && !!data} onRefresh={reload} />}
      >
        {error && <Notice message={error} retry={reload} />}
        {loading && !data && <Loading />}
        {isOverview && data && overall && (
          <>
            <Hero overall={overall} available={data.available} lastCheckedAt={data.lastCheckedAt} />
            <View style={styles.window}>
              <Action
                quiet
                label="Older"
                disabled={!data.hasOlder || loading}
                onPress={() => setPage(Math.min(OLDEST_PAGE, page + 1))}
              />
              <Text size={12} tone="quiet" style={styles.days}>
                {[days[0], days.at(-1)].join(' – ')}
              </Text>
              <Action
                quiet
                label="Newer"
                disabled={page === 0 || loading}
                onPress={() => setPage(Math.max(0, page - 1))}
              />
            </View>
            {groups.map((group) => (
              <View key={group.id} style={styles.group}>
                <Action
                  quiet
                  label={withUptime(group)}
                  onPress={() => setExpanded(toggled(expanded, group.id))}
                />
                {expanded.includes(group.id) &&
                  group.components.map((component) => (
                    <ComponentCard key={component.id} component={component} />
                  ))}
              </View>
            ))}
            <Action
              quiet
              label="Incident history"
              onPress={() => router.push({ pathname: '/status', params: { history: 'true' } })}
            />
          </>
        )}
        {incidents.map((each) => (
          <IncidentCard
            key={each.id}
            incident={each}
            withUpdates={!!id}
            onPress={() => router.push({ pathname: '/status/[id]', params: { id: each.id } })}
          />
        ))}
        {/* Without an answer nobody knows that there were none. */}
        {!isOverview && data && !loading && incidents.length === 0 && (
          <Notice message="No incidents reported." />
        )}
      </ScrollView>
    </Page>
  );
}

const styles = StyleSheet.create({
  window: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  days: { flex: 1, textAlign: 'center' },
  group: { gap: 12 },
});
