/*
 * Shows a ranking that the reader narrows with three switches: board, range and scope. Each switch
 * holds an index into a constant list, and the three together make the path that useRemote loads,
 * so turning any of them asks for another ranking. The rows that come back are split by position,
 * the first three for the podium and the rest for the list below. Both get the same props from one
 * helper, so a person looks and opens alike in either.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { BarButton } from '@/design/controls/bars';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { Empty } from '@/design/states/Empty';
import { Rows } from '@/platform/touch/secondTap';
import { PodiumCard, RankRow } from './places';
import { BOARDS, type LeaderboardEntry, metric, podiumOf, RANGES, type Rankings, SCOPES } from './rankings';

/** Who has watched or played the most. */
export function Leaderboard() {
  const router = useRouter();
  // An index and not a name: 0 is the first option of the switch and also the first entry of
  // BOARDS. The labels written out in the switches below must therefore keep the order of BOARDS,
  // RANGES and SCOPES.
  const [board, setBoard] = useState(0);
  const [range, setRange] = useState(0);
  const [scope, setScope] = useState(0);
  // With all three switches at 0 the path ends in "board=watching&range=all&scope=global".
  const { data, error, loading, reload, refresh } = useRemote<Rankings>(
    `/api/mobile/leaderboard?board=${BOARDS[board]}&range=${RANGES[range]}&scope=${SCOPES[scope]}`,
  );
  useRefreshWhenShown(refresh);
  const rows = data?.rows ?? [];
  // The props that a podium card and a row have in common. The figure follows the selected board,
  // since points and minutes are separate fields of an entry.
  const place = (entry: LeaderboardEntry) => ({
    entry,
    figure: metric(entry, BOARDS[board]),
    isOwn: entry.userId === data?.viewerId,
    // Both kinds of place disable their tap when there is no username, so the empty handle is a
    // fallback that a tap is not meant to reach.
    onOpen: () => router.push({ pathname: '/profile/[handle]', params: { handle: entry.username ?? '' } }),
  });
  // Without rows, loading comes first; after that an error keeps the empty message away, because
  // its notice already stands above. The split goes by position and not by rank, so ties do no
  // harm: of five rows the podium takes the first three and the list the last two. With one or two
  // rows the podium is simply shorter.
  return (
    <Page
      title="Leaderboard"
      trailing={<BarButton icon="sparkles-outline" label="Wrapped" onPress={() => router.push('/wrapped')} />}
    >
      <ScrollView contentContainerStyle={styles.column}>
        <ZuiSegmented capsule compact options={['Watching', 'Gaming']} selected={board} onChange={setBoard} />
        <View style={[styles.row, styles.wrapping]}>
          <View style={styles.half}>
            <ZuiSegmented
              capsule
              compact
              options={['All-time', 'This week']}
              selected={range}
              onChange={setRange}
            />
          </View>
          <View style={styles.half}>
            <ZuiSegmented
              capsule
              compact
              options={['Everyone', 'Friends']}
              selected={scope}
              onChange={setScope}
            />
          </View>
        </View>
        {!!error && <Notice message={error} retry={reload} />}
        {rows.length === 0 &&
          (loading ? <Loading /> : !error && <Empty figure="watchDesk" message="No rankings yet." />)}
        {rows.length > 0 && (
          <View style={styles.row}>
            <Rows>
              {podiumOf(rows).map((entry) => (
                <PodiumCard key={entry.userId} {...place(entry)} />
              ))}
            </Rows>
          </View>
        )}
        {rows.length > 3 && (
          <View style={styles.rest}>
            <Rows>
              {rows.slice(3).map((entry) => (
                <RankRow key={entry.userId} {...place(entry)} />
              ))}
            </Rows>
          </View>
        )}
      </ScrollView>
    </Page>
  );
}

/**
 * The halves sit side by side only if 158 + 8 + 158 = 324 fits into the row, which takes a column
 * of 356 with its padding. In a narrower one they wrap, and flexGrow lets each fill its own line.
 * The podium aligns to the bottom, so the taller first card rises above its neighbours.
 */
const styles = StyleSheet.create({
  column: { padding: 16, gap: 20 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  wrapping: { flexWrap: 'wrap' },
  half: { flexGrow: 1, flexBasis: 158 },
  rest: { gap: 8 },
});
