/*
 * Runs one solo game from its loading to its result. `Fetched` waits for the kept game, `Host`
 * takes it up and draws the page around it, and `Game` connects the game's own screen with scores,
 * results and levels. They share one mutable object, `laid`, which `Host` holds and `Game` writes
 * to. A new game replaces `laid` and raises `gameKey` together, so the old `Game` unmounts and
 * hands in its result while the next one mounts.
 */
import { useContext, useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSession } from '@/core/session';
import { useAppCovered } from '@/core/shell/covers';
import { Resting, useTicking } from '@/core/time/whileShown';
import { useCalls } from '@/core/wanted';
import { Loading } from '@/design/controls/Loading';
import { TextScaleLimit } from '@/design/TextScaleLimit';
import { endingAll } from '@/platform/event';
import { hasFocus, onFocusChange, onLeave } from '@/platform/system/appState';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { GAME_NAMES } from '../../catalogue';
import { GameIntroModal } from '../../guide/GameIntroModal';
import { SettingsButton } from '../../rewards/SettingsButton';
import { SOLO_FACTS } from '../../soloGames';
import { ShowOnPage } from '../../table/InSight';
import { ArcadePage, IconButton, ParticleBurst, type SoundCue, sfx, useArcadeCopy } from '../../ui';
import { clearLevel, LEVELS } from './campaign';
import { LevelStrip } from './LevelStrip';
import { type Contest, fetchBest, raiseBest, storedCampaign } from './recordsStore';
import { newRun, submitRun } from './results';
import { ScoreCard } from './ScoreCard';
import { SOLO_SCREENS, STILL_GAMES } from './screens';
import { useBoardInSight } from './useBoardInSight';
import {
  goesOn,
  keepLaid,
  Laid,
  type LaidGame,
  layAnew,
  takeUp,
  useFetchedGame,
  useGivingWay,
  useTakenUpElsewhere,
} from './useLaidGame';
import { NewGame } from './Verdict';

/** A row of chips needs this much width for text of scale 1; larger text would be cut. */
const WIDTH_PER_TEXT_SCALE = 300;

/**
 * The pause between two writes of a game in play, besides those made when it is left.
 */
const KEEPING_MS = 20_000;

/** All that is the same for every solo game. Another game or difficulty has a screen of its own. */
export const SoloScreen = ({ game, difficulty }: Contest) => (
  <Fetched key={`${game}.${difficulty}`} game={game} difficulty={difficulty} />
);

/**
 * `Host` mounts only after the fetch, because it takes the kept game up synchronously in its first
 * render.
 */
function Fetched(contest: Contest) {
  const { pick } = useArcadeCopy();
  if (useFetchedGame(contest)) return <Host {...contest} />;
  return (
    <ArcadePage title={pick(GAME_NAMES[contest.game])}>
      <Loading kind="grid" />
    </ArcadePage>
  );
}

function Host({ game, difficulty }: Contest) {
  const { copy, pick } = useArcadeCopy();
  const calls = useCalls();
  // Held in state to stay the same object in every render. Effects and `reports` depend on it, and
  // a new object each time would make the leaving effect submit the run at every render. It cannot
  // grow stale, for another game or difficulty has another key.
  const [contest] = useState({ game, difficulty });
  const [laid, setLaid] = useState(() => takeUp(contest));
  /** Null while the campaign is being read. */
  const [startLevel, setStartLevel] = useState(LEVELS[game] ? (laid.level ?? null) : 1);
  const [gameKey, setGameKey] = useState(0);
  // A count and not a flag, so that a second win sets off the burst again.
  const [wins, setWins] = useState(0);
  const [notice, setNotice] = useState<string | null>(null);
  // True from the start, so the game rests until the intro reports through `onHold` that it holds
  // it no longer.
  const [explaining, setExplaining] = useState(true);

  // What opens over a game must cost no life and no second.
  const inFocus = useSyncExternalStore(onFocusChange, hasFocus);
  // `useAppCovered` stands first because it is a hook: behind another condition it would be
  // skipped in some renders.
  const resting = useAppCovered() || explaining || !inFocus;

  const { page, column, show, height, fits, board, around } = useBoardInSight(game, gameKey);

  // Asks the server for the best, then reads where the campaign stands. The stored level fills in
  // only while `startLevel` is null, so the level of a game taken up, or one set meanwhile, wins.
  // It is held to the campaign's length: a stored 12 of 10 levels opens level 10.
  useEffect(() => {
    fetchBest(contest, calls.begin());
    const length = LEVELS[contest.game];
    if (!length) return;
    void storedCampaign(contest.game)
      .load()
      .then(({ selected }) => setStartLevel((held) => held ?? Math.min(selected, length)));
  }, [contest, calls]);

  const mayGiveWay = useGivingWay(laid);
  // Both must change together. Without a new key the game's screen would keep its own state beside
  // a `laid` it does not belong to. The old `Game` still submits its own run, since its cleanup
  // holds the former `laid`.
  function layOut(next: LaidGame) {
    setLaid(next);
    setGameKey((held) => held + 1);
  }
  const newGame = () => layOut(layAnew(contest));
  useTakenUpElsewhere(contest, () => {
    if (!laid.stays) return;
    const next = takeUp(contest);
    // A game that notes no level of its own is played at the level held now.
    setStartLevel((held) => next.level ?? held);
    layOut(next);
  });
  async function pickLevel(level: number) {
    // A refusal leaves both the level and the game as they were.
    if (!(await mayGiveWay())) return;
    setStartLevel(level);
    newGame();
  }

  return (
    <View style={styles.fill}>
      <ArcadePage
        title={pick(GAME_NAMES[game])}
        notice={notice}
        still={STILL_GAMES.includes(game) && fits}
        scrollRef={page}
        columnRef={column}
        trailing={
          <View style={styles.trailing}>
            <IconButton
              icon="refresh"
              label={copy('New game', 'لعبة جديدة')}
              onPress={async () => (await mayGiveWay()) && newGame()}
            />
            <SettingsButton />
          </View>
        }
      >
        <View style={around}>
          <ScoreCard contest={contest} shownScore={laid.score} fail={setNotice} />
          {startLevel && LEVELS[game] && <LevelStrip game={game} selected={startLevel} onPick={pickLevel} />}
          <View {...board} testID="solo-board">
            <EveryTapCounts value>
              <Resting value={resting}>
                <ShowOnPage value={show}>
                  {startLevel ? (
                    <NewGame value={newGame}>
                      <Laid value={laid}>
                        <Game
                          key={gameKey}
                          contest={contest}
                          height={height}
                          startLevel={startLevel}
                          setWins={setWins}
                        />
                      </Laid>
                    </NewGame>
                  ) : (
                    <Loading kind="grid" />
                  )}
                </ShowOnPage>
              </Resting>
            </EveryTapCounts>
          </View>
        </View>
      </ArcadePage>
      <ParticleBurst trigger={wins} count={18} spread={110} />
      <GameIntroModal game={game} onHold={setExplaining} />
    </View>
  );
}

interface GameProps {
  contest: Contest;
  height: number;
  startLevel: number;
  /**
   * Takes a function of the old count, so `reports` need not be rebuilt after a win.
   */
  setWins(change: (wins: number) => number): void;
}

/** One game on the screen. Its result is posted at its win, or else whenever it is left. */
function Game({ contest, height, startLevel, setWins }: GameProps) {
  const { game, difficulty } = contest;
  // Writes to its `run` and `level` draw nothing anew; `score` is a store, which the card follows.
  const laid = useContext(Laid);
  // A window 390 wide gives 358, which lets text grow to 358 / 300, about 1.19. From 460 on, the
  // width stays 428.
  const width = Math.min(useWindowDimensions().width - 32, 428);
  const userId = useSession().userId ?? '';

  useEffect(() => {
    // Fills in a missing level only, and so never puts back one that `onClear` has moved on.
    laid.level ??= startLevel;
  }, [laid, startLevel]);
  // A game is left in two ways. When the app goes behind another, a game that is not over counts
  // as going on; when this component unmounts, `goesOn` decides. Both read `laid.run` at that
  // moment, so a run begun by `onRestart` is the one submitted.
  useEffect(() => {
    function leave(isOver: boolean) {
      // Submitting comes first because it marks the run as posted or closed, and `keepLaid` is to
      // receive it with those marks.
      submitRun(userId, contest, laid.run, !isOver);
      void keepLaid(userId, contest, laid);
    }
    // While another app is in front the system may end this one.
    return endingAll(
      onLeave(() => leave(laid.over)),
      () => leave(!goesOn(contest, laid)),
    );
  }, [userId, contest, laid]);
  // A browser does not finish each write of a page that it closes.
  useTicking(() => void keepLaid(userId, contest, laid), KEEPING_MS);

  const reports = useMemo(() => {
    const cue = (name: SoundCue) => SOLO_FACTS[game].ownSounds || sfx(name);
    return {
      onScore(score: number) {
        // Compared before the store is set, or no score would ever be higher. A score that falls
        // from 120 to 100 makes no sound and leaves `reached` at 120.
        if (score > laid.score.get()) cue('softPop');
        laid.score.set(score);
        laid.run.reached = Math.max(laid.run.reached, score);
        raiseBest(contest, score);
      },
      onWin() {
        // Set before submitting, which reads it: a won run is posted even if the same score was
        // posted when the game was left. It is then closed, so leaving afterwards counts nothing
        // more.
        laid.run.won = true;
        cue('win');
        submitRun(userId, contest, laid.run);
        setWins((wins) => wins + 1);
      },
      onRestart() {
        // The old run is closed before it is replaced; the other way round its points would be
        // lost.
        submitRun(userId, contest, laid.run);
        laid.run = newRun();
      },
      onClear(level: number, stars?: number) {
        cue('levelUp');
        // The level for this kept game, apart from the campaign's. Clearing level 3 with 5
        // unlocked gives 4 here, while the campaign selects 5. The last level is followed by
        // itself.
        laid.level = Math.min(level + 1, LEVELS[game] ?? 1);
        void storedCampaign(game).update((held) => clearLevel(held, game, level, stars));
      },
    };
  }, [userId, contest, laid, game, setWins]);

  const Screen = SOLO_SCREENS[game];
  return (
    <TextScaleLimit most={width / WIDTH_PER_TEXT_SCALE}>
      <Screen difficulty={difficulty} width={width} height={height} startLevel={startLevel} {...reports} />
    </TextScaleLimit>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, trailing: { flexDirection: 'row', gap: 8 } });
