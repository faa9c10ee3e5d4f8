/*
 * Shows who leads in one arcade game, among friends or everyone. The chosen game, difficulty and
 * scope live in `Ranking` and together form the path that is fetched, so a tap on any of them asks
 * for another ranking. The viewer's own rank also flows back into the stored progress as the best
 * rank so far.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useFeatureFlags } from '@/core/data/features';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Loading } from '@/design/controls/Loading';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { ARCADE_GAMES, GAME_NAMES, type Game, gameOn, isSoloGame, soloGamesFor } from '../catalogue';
import type { Difficulty } from '../difficulty';
import { ArcadePage, Caption, Card, Choices, DifficultyChoices, GameTile, useArcadeCopy } from '../ui';
import {
  type ArcadeLeaderboard,
  type ArcadeLeaderboardEntry,
  type LeaderboardScope,
  leaderboardPath,
} from './leaderboard';
import { changeProgress } from './progressStore';

/**
 * Holds no choice of its own: the page passes the chosen game in and gets each tap back through
 * `choose`.
 */
function GameStrip({ chosen, choose }: { chosen: Game; choose(game: Game): void }) {
  const { pick } = useArcadeCopy();
  const flags = useFeatureFlags();
  // Games against others come first, then the solo games; both lists depend on the feature flags,
  // so the strip can change when the flags do.
  const games = [...ARCADE_GAMES.filter((game) => gameOn(game, flags)), ...soloGamesFor(flags)];
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.tiles}
    >
      {games.map((game) => (
        <Tap
          key={game}
          role="button"
          label={pick(GAME_NAMES[game])}
          selected={game === chosen}
          onPress={() => choose(game)}
        >
          <GameTile game={game} size={52} active={game === chosen} />
        </Tap>
      ))}
    </ScrollView>
  );
}

/**
 * The first three ranks stand out in the accent colour. The name takes the space that is left and
 * is cut to one line, so that a long one can't push the score out.
 */
const Entry = ({ rank, name, avatarUrl, score }: ArcadeLeaderboardEntry) => (
  <Card style={styles.entry}>
    <Text size={16} weight="bold" tone={rank <= 3 ? 'accent' : 'quiet'} style={styles.rank}>
      {rank}
    </Text>
    <ZuiAvatar silent name={name} imageUri={mediaUrl(avatarUrl)} metrics={{ size: 34 }} />
    <Text numberOfLines={1} size={15} weight="semibold" tone="fg" style={styles.name}>
      {name}
    </Text>
    <Text size={16} weight="bold" tone="fg">
      {score}
    </Text>
  </Card>
);

/** The arcade's leaderboard. */
export function Ranking() {
  const { copy, pick } = useArcadeCopy();
  const [game, setGame] = useState<Game>('baloot');
  // Kept while a table game hides the choice, so the next solo game opens at the same difficulty.
  const [difficulty, setDifficulty] = useState<Difficulty>('normal');
  const [scope, setScope] = useState<LeaderboardScope>('friends');
  const { data, loading, error, refresh } = useRemote<ArcadeLeaderboard>(
    leaderboardPath(game, difficulty, scope),
  );
  useRefreshWhenShown(refresh);
  // Before the first answer there is no data, and the defaults stand in for it.
  const { entries = [], myRank, myBest = 0 } = data ?? {};

  // The best rank is the lowest number: with 5 held, a 3 replaces it and an 8 does not. Without a
  // held rank the new one is compared with itself. A rank of 0 means no score and has to be
  // skipped, since as the minimum it would beat every real rank for good.
  useEffect(() => {
    if (myRank)
      void changeProgress((held) => ({ ...held, bestRank: Math.min(myRank, held.bestRank ?? myRank) }));
  }, [myRank]);

  // Data that is already there outlives a new load and a failed one: the spinner and the notice
  // appear only without it. "No scores yet" needs an answer with no entries, so a failed first
  // load doesn't claim that nobody has played.
  return (
    <ArcadePage
      title={copy('Leaderboard', 'لوحة الصدارة')}
      notice={error && !data ? copy("Ranking isn't available right now.", 'الترتيب مو متاح الحين.') : null}
    >
      <GameStrip chosen={game} choose={setGame} />
      <Caption text={pick(GAME_NAMES[game])} />
      <Choices
        options={[
          ['friends', copy('Friends', 'الأصحاب')],
          ['global', copy('Everyone', 'الكل')],
        ]}
        value={scope}
        onChange={setScope}
      />
      {/* Tables have one ranking, by wins. */}
      {isSoloGame(game) && <DifficultyChoices value={difficulty} onChange={setDifficulty} />}
      {loading && !data ? (
        <Loading />
      ) : entries.length ? (
        <View style={styles.entries}>
          {entries.map((entry) => (
            <Entry key={entry.userId} {...entry} />
          ))}
        </View>
      ) : (
        !!data && (
          <Card>
            <Caption text={copy('No scores yet.', 'ما فيه نتايج لسا.')} />
          </Card>
        )
      )}
      {!!myRank && (
        <Caption
          text={copy('You: {rank} · {best}', 'أنت: {rank} · {best}', {
            rank: `#${myRank}`,
            best: myBest ?? 0,
          })}
        />
      )}
    </ArcadePage>
  );
}

/**
 * The tiles' padding of 16 gives back what the strip's negative margin takes, so the first tile
 * still lines up with the rest of the page.
 */
const styles = StyleSheet.create({
  // Runs to the edges of the screen, where a cut tile tells that there are more.
  strip: { flexGrow: 0, marginHorizontal: -16 },
  tiles: { gap: 8, paddingHorizontal: 16 },
  entries: { gap: 8 },
  entry: { flexDirection: 'row', alignItems: 'center', paddingVertical: 10 },
  rank: { minWidth: 22, textAlign: 'center' },
  name: { flex: 1, textAlign: 'left' },
});
