/*
 * Shows how long a match has lasted while it is played, then a card with its outcome that can be
 * shared as a picture or posted. The status decides between the two, and both get their time from
 * the same hook, which adds what has passed on this phone to the time the room sent. Sharing and
 * posting run through one wrapper, so a failure in either ends in the same message. Posting goes
 * through the mention dialog first when somebody else at the table has a username.
 */
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { seedComposer } from '@/composer/seed';
import { useAction } from '@/core/action';
import { leaveCovers } from '@/core/shell/covers';
import { useTicking } from '@/core/time/whileShown';
import { Capturable, captureCard } from '@/design/capture';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { shareCard } from '@/media/share';
import { scratchFile } from '@/platform/storage/scratch';
import { GAME_NAMES, isArcadeGame } from '../../catalogue';
import { Slanted, useArcadeCopy } from '../../ui';
import type { ArcadeRoom, MatchTiming } from '../room';
import { MentionDialog } from './MentionDialog';
import { matchDuration, resultHeadline, winnersLine } from './standing';

interface MatchBarProps {
  table: ArcadeRoom;
  offline: boolean;
  fail(text: string): void;
}

/** Under the board: a stopwatch while the match runs, its result card afterwards. */
export function MatchBar(props: MatchBarProps) {
  const { matchTiming: timing, status } = props.table;
  // Without timing nothing is drawn, not even the result card, so both branches below can count on
  // a value.
  if (!timing) return null;
  if (status === 'playing') return <Stopwatch timing={timing} />;
  return status === 'finished' ? <Result {...props} timing={timing} /> : null;
}

/** The match's length so far: the room's own time, and what has passed here since that arrived. */
function useElapsed({ startedAtMs, finishedAtMs, serverNowMs }: MatchTiming): number {
  // The phone's clock serves for differences alone, so it may be set wrong. With a start at 10000,
  // a room time of 70000 and 2500 ms since that arrived, the result is 72500 - 10000 = 62500 ms.
  const [clock, setClock] = useState({ from: serverNowMs, arrivedAt: Date.now(), ms: 0 });
  // A newer room time starts the count from 0 during the render itself. Otherwise the time since
  // the older arrival would be added to it for a moment. The condition is false on the next pass,
  // so this does not loop.
  if (clock.from !== serverNowMs) setClock({ from: serverNowMs, arrivedAt: Date.now(), ms: 0 });
  // Each tick measures from the arrival instead of adding 500, so a late or skipped tick loses no
  // time. Once the match has an end there is no interval.
  useTicking(
    () => setClock((held) => ({ ...held, ms: Date.now() - held.arrivedAt })),
    finishedAtMs === null ? 500 : null,
  );
  // A finished match has a fixed length, whatever the clock held above says.
  return (finishedAtMs ?? serverNowMs + clock.ms) - startedAtMs;
}

function Stopwatch({ timing }: { timing: MatchTiming }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const time = matchDuration(useElapsed(timing));
  return (
    <View
      accessible
      role="timer"
      aria-label={copy('Match duration {time}', 'مدة المباراة {time}', { time })}
      style={styles.stopwatch}
    >
      <Icon name="stopwatch-outline" size={14} color={token('fg2')} />
      <Text size={12} weight="semibold" tone="quiet" style={styles.figures}>
        {time}
      </Text>
    </View>
  );
}

function Result({ table, offline, fail, timing }: MatchBarProps & { timing: MatchTiming }) {
  const { copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const router = useRouter();
  const card = useRef<View>(null);
  const [mentioning, setMentioning] = useState(false);
  const { run } = useAction();

  const game = isArcadeGame(table.game) ? pick(GAME_NAMES[table.game]) : '';
  const headline = pick(resultHeadline(table, offline));
  const winners = winnersLine(table);
  // A seat without a username cannot be mentioned, and nobody mentions themselves. If nobody is
  // left, the post button skips the dialog.
  const others = table.seats.filter((seat) => seat.username && seat.seatIndex !== table.mySeat);
  const withCard = (deed: string, work: Parameters<typeof run>[0]) =>
    run(work, { deed, onError: () => fail(copy("Couldn't prepare the card.", 'ما قدرنا نجهز الكرت.')) });

  const flex = () => withCard('flex', () => shareCard(card, 'zemb-arcade-result.png'));

  // Reached from the dialog with the chosen names, or straight from the button with an empty list.
  // The dialog closes before the picture is taken, and the caption is put together before anything
  // is awaited.
  function post(usernames: string[]) {
    setMentioning(false);
    const duration = matchDuration((timing.finishedAtMs ?? timing.serverNowMs) - timing.startedAtMs);
    const summary = [game, headline, duration].join(' · ');
    const mentions = usernames.map((username) => `@${username}`).join(' ');
    void withCard('post', async (wanted) => {
      // Pictures are remembered by their address: under one name the composer would show the last match's card.
      const uri = await scratchFile(await captureCard(card), 'image/png');
      // The recap of the last hand may have opened meanwhile.
      await leaveCovers();
      // Capturing and leaving the covers both take time. If the deed is no longer wanted by then,
      // the composer is neither filled nor opened.
      if (!wanted()) return;
      seedComposer({
        photo: { uri, mimeType: 'image/png', fileName: 'zemb-arcade.png' },
        caption: mentions ? `${summary}\n\n${mentions}` : summary,
      });
      // The composer is filled before its page opens, so that the picture and caption are there
      // when it does.
      router.push({ pathname: '/composer', params: { kind: 'photo' } });
    });
  }

  // The buttons stand outside the captured view and so stay out of the picture. A spectator, whose
  // seat is null, sees the card without them.
  return (
    <>
      <Capturable
        ref={card}
        testID="result-card"
        style={[styles.card, { backgroundColor: token('bg'), borderColor: token('border') }]}
      >
        <Text size={12} weight="bold" tone="quiet" style={styles.line}>
          {copy('Zemb Arcade', 'أركيد زمب')}
        </Text>
        <Text size={15} weight="semibold" tone="fg" style={styles.line}>
          {game}
        </Text>
        <Text size={24} weight="bold" tone="accent" style={styles.line}>
          {headline}
        </Text>
        {!!winners && (
          <Text size={14} weight="semibold" tone="fg" style={styles.line}>
            {winners}
          </Text>
        )}
        <Stopwatch timing={timing} />
      </Capturable>
      {table.mySeat !== null && (
        <View style={styles.buttons}>
          <View style={styles.short}>
            <Slanted label={copy('Flex', 'استعرض')} icon="share-outline" onPress={flex} />
          </View>
          <View style={styles.long}>
            <Slanted
              label={copy('Post to Timeline', 'انشر في التايم لاين')}
              icon="add-circle-outline"
              onPress={() => (others.length ? setMentioning(true) : post([]))}
            />
          </View>
        </View>
      )}
      {mentioning && <MentionDialog players={others} post={post} close={() => setMentioning(false)} />}
    </>
  );
}

/**
 * The buttons need 140 + 8 + 204 = 352 points to stand side by side. In a narrower row the second
 * wraps, and growing lets each fill its own line.
 */
const styles = StyleSheet.create({
  stopwatch: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
  figures: { fontVariant: ['tabular-nums'] },
  card: { borderRadius: 18, borderWidth: 1, padding: 14, gap: 3 },
  line: { textAlign: 'center' },
  // On a narrow phone the two stand one above the other.
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  short: { flexGrow: 1, flexBasis: 140 },
  long: { flexGrow: 1, flexBasis: 204 },
});
