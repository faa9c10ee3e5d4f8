/*
 * Runs the sheet in which a game is picked, set up and started, as two steps of one component:
 * without a game it shows the grid, with one the options and buttons for it. Solo games and tables
 * that planTable does not call online start straight from their route parameters. An online table
 * is first created on the server, and the id that comes back opens it.
 */
import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useTries } from '@/core/outgoing/tries';
import { useInFront } from '@/core/shell/inFront';
import { Text } from '@/design/Text';
import { type ArcadeGame, GAME_NAMES, GAME_SUMMARIES, type Game, isSoloGame } from '../catalogue';
import { NEARBY_GAME } from '../nearby/protocol';
import { type ArcadeRoom, ROOMS } from '../table/room';
import { Caption, Card, DifficultyChoices, GameTile, IconButton, Slanted, useArcadeCopy } from '../ui';
import { GameGrid, GameSheet, type GameTab } from './GameSheet';
import {
  DEFAULT_CHOICES,
  newRoomRequest,
  offlineParams,
  planTable,
  type TableChoices,
} from './newTableChoices';
import { TableOptions } from './TableOptions';

/** The sheet from which every game starts. Without a game it begins with the list of all of them. */
export function NewTable({ game: given, close }: { game?: Game; close(): void }) {
  const router = useRouter();
  const { ar, copy, pick } = useArcadeCopy();
  const inFront = useInFront();
  const { busy, error, run } = useAction();
  // Belongs to the sheet and not to a single press, so pressing again after a failure goes through
  // the same tries.
  const tries = useTries();
  // The prop is only the starting value. Picking from the grid sets the game, and the back button
  // clears it.
  const [game, setGame] = useState(given);
  const [tab, setTab] = useState<GameTab>('tables');
  const [choices, setChoices] = useState(DEFAULT_CHOICES);
  // Lays the changes over the newest choices and keeps the rest. As they are held above both
  // steps, they outlast a return to the list and the pick of another game.
  const choose = (changes: Partial<TableChoices>) => setChoices((held) => ({ ...held, ...changes }));

  // The home stays mounted beneath the new screen, so a sheet left open would still be there on
  // the way back.
  function leaveFor(route: Href) {
    close();
    router.push(route);
  }

  // Its progress and failure come back through busy and error: the first disables the button and
  // changes its label, the second becomes the sheet's notice.
  const create = (table: ArcadeGame) =>
    run(
      async (wanted) => {
        // Made before the tries begin, so whatever they repeat carries the choices as they stood
        // at the press.
        const body = newRoomRequest(table, choices);
        // Read in there: an empty answer of a gateway is none, and the next try still means the same table.
        const { id } = await tries.run(
          async (headers) =>
            (await request<{ room: ArcadeRoom }>(ROOMS, { method: 'POST', body, headers })).room,
        );
        // By now the server has answered with a room. Stopping here leaves out only the closing
        // and the move to the table; it does not undo the room.
        if (!wanted()) return;
        close();
        // Whoever is elsewhere by now finds it among the open tables.
        if (inFront()) router.push({ pathname: '/arcade/table/[id]', params: { id } });
      },
      { fallback: copy('Please try again.', 'حاول مرة ثانية.') },
    );

  // Needs no request, since the route carries all that the game is started with.
  const startButton = (route: Href) => (
    <Slanted label={copy('Start game', 'ابدأ اللعب')} icon="play" onPress={() => leaveFor(route)} />
  );

  // Past this return the game is known, which the lookups by game below depend on.
  if (!game) {
    return (
      <GameSheet title={copy('New table', 'طاولة جديدة')} share={0.85} close={close} notice={error}>
        <Invitation tab={tab} />
        <GameGrid tab={tab} onTab={setTab} onGame={setGame} />
      </GameSheet>
    );
  }

  // Used only if the sheet was opened without a game. One opened from a favourite has no list to
  // return to and shows the close button instead. The arrow is turned round for Arabic.
  const back = (
    <IconButton
      icon={ar ? 'chevron-forward' : 'chevron-back'}
      label={copy('All games', 'كل الألعاب')}
      onPress={() => setGame(undefined)}
    />
  );
  // planTable is asked on every render, so changing an option can swap the create button for the
  // start button at once.
  return (
    <GameSheet
      title={pick(GAME_NAMES[game])}
      share={0.85}
      close={close}
      leading={!given && back}
      notice={error}
    >
      <Card style={styles.summary}>
        <GameTile game={game} size={54} />
        <Text size={14} weight="semibold" tone="quiet" style={styles.fill}>
          {pick(GAME_SUMMARIES[game])}
        </Text>
      </Card>
      {isSoloGame(game) ? (
        <>
          <Card>
            <Caption text={copy('Difficulty', 'الصعوبة')} />
            <DifficultyChoices value={choices.difficulty} onChange={(difficulty) => choose({ difficulty })} />
          </Card>
          {startButton({ pathname: '/arcade/solo/[game]', params: { game, difficulty: choices.difficulty } })}
        </>
      ) : (
        <>
          <TableOptions game={game} choices={choices} choose={choose} />
          {planTable(game, choices).online ? (
            <Slanted
              label={busy ? copy('Creating table…', 'جاري فتح الطاولة…') : copy('Create table', 'افتح طاولة')}
              icon="add"
              disabled={busy}
              onPress={() => create(game)}
            />
          ) : (
            startButton({ pathname: '/arcade/offline/[game]', params: offlineParams(game, choices) })
          )}
        </>
      )}
      {game === NEARBY_GAME && (
        <Slanted
          label={copy('Nearby over Bluetooth (test)', 'بالقرب عبر البلوتوث (تجربة)')}
          icon="bluetooth"
          onPress={() => leaveFor('/arcade/nearby')}
        />
      )}
    </GameSheet>
  );
}

/**
 * Takes the tab so that its sentence changes together with the grid below it.
 */
function Invitation({ tab }: { tab: GameTab }) {
  const { copy } = useArcadeCopy();
  return (
    <View>
      <Text size={22} weight="bold" tone="fg">
        {copy('Pick a game', 'اختر لعبة')}
      </Text>
      <Text size={13} tone="quiet">
        {tab === 'tables'
          ? copy(
              'Open a public or private table with friends, or play offline.',
              'افتح طاولة عامة أو خاصة مع أصحابك، أو العب بدون نت.',
            )
          : copy(
              'Jump straight into a solo puzzle or classic arcade run.',
              'ابدأ مباشرة بلعبة فردية أو لغز كلاسيكي.',
            )}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
