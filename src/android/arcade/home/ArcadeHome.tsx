/*
 * Builds the arcade's landing page from the player's progress, the account's name and picture, and
 * the list of rooms. The rooms are loaded again when the screen is shown or pulled down, and
 * refreshed when news of the tables arrives. openTables joins them with the rooms removed here,
 * and its result feeds the favourites, the rows and the search alike. A favourite and the search
 * both start a game through the same sheet state.
 */
import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { useNews } from '@/core/news/useNews';
import { useSession } from '@/core/session';
import { Loading } from '@/design/controls/Loading';
import { Refresh } from '@/design/controls/Refresh';
import { Rows } from '@/platform/touch/secondTap';
import type { Game } from '../catalogue';
import { ArcadeWelcome, useArcadeWelcome } from '../guide/ArcadeWelcome';
import { EMPTY } from '../progress';
import { syncCoinsFromServer } from '../rewards/progressStore';
import { SettingsButton } from '../rewards/SettingsButton';
import { useProgress } from '../rewards/useProgress';
import { countMatch } from '../table/matchesStore';
import { type ArcadeRoom, ROOMS } from '../table/room';
import { ArcadePage, Caption, Card, useArcadeCopy } from '../ui';
import { ArcadeBackground } from './ArcadeBackground';
import { CheckInBanner } from './CheckInBanner';
import { Favourites } from './Favourites';
import { Heading } from './Heading';
import { NewTable } from './NewTable';
import { isSeated, openTables } from './openTables';
import { PlayerStrip } from './PlayerStrip';
import { TableRow } from './TableRow';
import { TableSearch } from './TableSearch';

/** As much of the account's settings as the home shows. */
interface PlayerSettings {
  user?: { name?: string | null };
  profile?: { displayName?: string | null; avatarUrl?: string | null } | null;
}

/** The arcade's landing screen; on a first visit the walkthrough stands in its place. */
export function ArcadeHome() {
  const router = useRouter();
  const { copy } = useArcadeCopy();
  const { userId } = useSession();
  const [welcoming, finishWelcome] = useArcadeWelcome();
  // EMPTY stands in until there is progress, so the strip and the banner need no case for null.
  const progress = useProgress()[0] ?? EMPTY;
  // Nothing waits for this answer. The name falls from displayName to the user's name to a general
  // word, and an empty string is passed over just like null.
  const player = useRemote<PlayerSettings>('/api/mobile/settings').data;
  const rooms = useRemote<{ rooms: ArcadeRoom[] }>(ROOMS);
  useRefreshWhenShown(rooms.reload);
  useNews('tables', rooms.refresh);
  // A match that ends meanwhile brings coins, and counts.
  useNews('tables', syncCoinsFromServer);
  // Runs for each new answer and waits for none of the counts. A room that stays in the list is
  // handed over again with the next answer, so countMatch has to cope with repeats.
  useEffect(() => {
    for (const room of rooms.data?.rooms ?? []) void countMatch(room);
  }, [rooms.data]);
  // Lets the search scroll the page to its end, where the search itself stands.
  const page = useRef<ScrollView>(null);
  // Undefined means no sheet, an empty object a sheet that begins with the list of games, and an
  // object with a game one that begins at that game.
  const [sheet, setSheet] = useState<{ game?: Game }>();
  // Kept beside the server's answer instead of being cut out of it, so a removal counts at once
  // and still counts when a later answer brings the room again.
  const [removed, setRemoved] = useState<ArcadeRoom[]>([]);
  const [failure, setFailure] = useState<string>();

  // Both early returns stand below the last hook, since React needs the same hooks in the same
  // order on every render. Loading and news therefore already run during the walkthrough.
  if (welcoming === null) return <Loading kind="blank" />;
  if (welcoming) return <ArcadeWelcome done={finishWelcome} />;

  const tables = openTables(rooms.data?.rooms ?? [], removed);
  const open = (id: string) => router.push({ pathname: '/arcade/table/[id]', params: { id } });
  // Shown when the rooms could not be loaded, unless a row has reported a failure of its own,
  // which goes first.
  const unavailable = copy(
    'Online tables are unavailable. You can still play on this phone.',
    'الطاولات أونلاين مو متاحة الحين. تقدر تلعب على جوالك.',
  );

  return (
    <ArcadePage
      title={copy('Zemb', 'أركيد')}
      accent={copy('Arcade', 'زمب')}
      backdrop={<ArcadeBackground />}
      scrollRef={page}
      trailing={<SettingsButton />}
      notice={failure ?? (rooms.error && unavailable)}
      refreshControl={<Refresh refreshing={false} onRefresh={rooms.reload} />}
    >
      <PlayerStrip
        name={player?.profile?.displayName || player?.user?.name || copy('Player', 'لاعب')}
        avatarUri={mediaUrl(player?.profile?.avatarUrl)}
        progress={progress}
      />
      <CheckInBanner progress={progress} />
      <Favourites
        seatedAt={tables.filter(isSeated).map(({ game }) => game)}
        play={(game) => setSheet({ game })}
      />
      <View style={styles.tables}>
        <Heading text={copy('Open tables', 'الطاولات المفتوحة')} />
        <Rows>
          {tables.map((room) => (
            <TableRow
              key={room.id}
              room={room}
              userId={userId}
              open={() => open(room.id)}
              removed={() => {
                // A removal that worked takes away the message of an earlier one that failed.
                setFailure(undefined);
                // Adds to the newest list, so two rows removed in quick succession are both kept.
                setRemoved((held) => [...held, room]);
              }}
              fail={setFailure}
            />
          ))}
        </Rows>
        {rooms.loading && !rooms.data ? (
          <Loading />
        ) : (
          !!rooms.data &&
          tables.length === 0 && (
            <Card>
              <Caption text={copy('No open tables right now.', 'ما فيه طاولات مفتوحة الحين.')} />
            </Card>
          )
        )}
      </View>
      <TableSearch
        tables={tables}
        open={open}
        newTable={() => setSheet({})}
        reveal={() => page.current?.scrollToEnd()}
      />
      {sheet && <NewTable game={sheet.game} close={() => setSheet(undefined)} />}
    </ArcadePage>
  );
}

const styles = StyleSheet.create({ tables: { gap: 8 } });
