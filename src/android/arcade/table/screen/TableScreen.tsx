import { useEffect, useState } from 'react';
import { useAfter } from '@/core/time/debounce';
import { Loading } from '@/design/controls/Loading';
import { zuiKinds } from '@/design/theme';
import { Board, UnknownGame } from '../../boards/Board';
import { useBoardWidth } from '../../boards/useBoardWidth';
import { GAME_NAMES, isArcadeGame, isOnlineOnly } from '../../catalogue';
import { NudgeDialog } from '../../chat/NudgeDialog';
import { Overheard } from '../../chat/Overheard';
import { TableChat } from '../../chat/TableChat';
import { useTalk } from '../../chat/useTalk';
import { GameIntroModal } from '../../guide/GameIntroModal';
import { RulesButton } from '../../guide/RulesButton';
import { SettingsButton } from '../../rewards/SettingsButton';
import { ArcadePage, buzz, Caption, Card, IconButton, ParticleBurst, Slanted, useArcadeCopy } from '../../ui';
import { useVoice, VOICE_AVAILABLE } from '../../voice/useVoice';
import { VoiceBar } from '../../voice/VoiceBar';
import { ShowOnPage } from '../InSight';
import { Lobby } from '../lobby/Lobby';
import type { ArcadeRoom, ArcadeSeat, TableSource } from '../room';
import { FullScreenTable } from './FullScreenTable';
import { Leave } from './Leave';
import { MatchBar } from './MatchBar';
import { Players } from './Players';
import { type ReportTarget, Safety } from './Safety';
import { Status } from './Status';
import { Steady } from './Steady';
import { statusLine } from './standing';
import { type PageScroll, usePageScroll } from './usePageScroll';
import { useAutoMove, useReactions, useStayingAwake } from './useReactions';

/** An action without an answer for so long is said to be on its way. */
const LATE_MS = 600;

/** These boards show the players, the turn and the score themselves. */
const hasOwnLines = (game: string) => ['whist', 'zemb_one', 'ludo', 'baloot'].includes(game);

/** The one screen on which every table is played, whether the server keeps it or this phone. */
export function TableScreen({ source }: { source: TableSource }) {
  const { table, offline } = source;
  const { copy, pick } = useArcadeCopy();
  const [notice, setNotice] = useState<string | null>(null);
  const [reported, setReported] = useState<ReportTarget | null>(null);
  const [nudged, setNudged] = useState<ArcadeSeat | null>(null);
  const [chatting, setChatting] = useState(false);
  const mayChat = table !== null && !offline && (table.mySeat !== null || table.allowSpectators === true);
  const talk = useTalk(mayChat ? table : null, chatting);
  const voice = useVoice(offline ? null : table);
  const wins = useReactions(source);
  useStayingAwake(source);
  useAutoMove(source);

  // An old notice would stand in front of the refusal of a join, a start or a forfeit.
  const acting = !offline && source.busy;
  const [late, setLate] = useState(false);
  useEffect(() => {
    setLate(false);
    if (acting) setNotice(null);
  }, [acting]);
  useAfter(acting, acting ? LATE_MS : null, () => setLate(true));

  // The report card opens at the top of the page, which a long board has often scrolled away.
  const scroll = usePageScroll();
  const { page } = scroll;
  useEffect(() => {
    if (reported) page.current?.scrollTo({ y: 0 });
  }, [reported, page]);

  const onItsWay = late ? copy('Sending…', 'جاري الإرسال…') : null;

  const game = table && isArcadeGame(table.game) ? table.game : null;
  const safety = table && reported && (
    <Safety
      key={reported === 'table' ? reported : reported.seatIndex}
      table={table}
      target={reported}
      close={(text) => {
        setReported(null);
        setNotice(text);
      }}
    />
  );

  const tryAgain = (
    <Slanted label={copy('Try again', 'حاول مرة ثانية')} icon="refresh" onPress={source.retry} />
  );
  const waiting = source.error ? tryAgain : <Loading kind="grid" />;

  function body(table: ArcadeRoom) {
    const { status, mySeat } = table;
    const nudges = table.game === 'ludo' && status === 'playing' && mySeat !== null;
    const pickPlayer = nudges ? setNudged : setReported;
    const underWay = status === 'playing' || status === 'finished';
    return (
      <>
        {!isOnlineOnly(table.game) && !(underWay && hasOwnLines(table.game)) && (
          <Players table={table} onPlayer={offline ? undefined : setReported} />
        )}
        {safety}
        {source.stalled && tryAgain}
        {VOICE_AVAILABLE && !offline && mySeat !== null && status !== 'canceled' && (
          <VoiceBar voice={voice} table={table} />
        )}
        {mySeat === null && status === 'playing' && (
          <Caption text={copy("You're watching this table.", 'أنت تتفرج على هذي الطاولة.')} />
        )}
        {!game && <UnknownGame />}
        {game && status === 'lobby' && (
          <Steady scroll={scroll} edge="top">
            <Lobby source={source} table={table} />
          </Steady>
        )}
        {game && status === 'canceled' && (
          <Card>
            <Caption text={copy('This table was closed.', 'تسكّرت هذي الطاولة.')} />
          </Card>
        )}
        {game && underWay && (
          <Match
            source={source}
            table={table}
            scroll={scroll}
            say={setNotice}
            onPlayer={offline ? undefined : pickPlayer}
          />
        )}
        {!offline && <Leave source={source} table={table} fail={setNotice} />}
        <ParticleBurst trigger={wins} count={18} spread={110} />
      </>
    );
  }

  const controls = (
    <>
      {table && <RulesButton game={table.game} />}
      <SettingsButton />
      {mayChat && (
        <IconButton
          icon={talk.isNew ? 'chatbubble' : 'chatbubble-outline'}
          tint={talk.isNew ? zuiKinds.reaction : undefined}
          label={copy('Table chat', 'سوالف الطاولة')}
          hint={talk.isNew ? copy('Something is new', 'وصلك جديد') : undefined}
          onPress={() => setChatting(true)}
        />
      )}
      {table && !offline && (
        <IconButton icon="flag-outline" label={copy('Report', 'بلّغ')} onPress={() => setReported('table')} />
      )}
    </>
  );

  return (
    <>
      {game === 'tile_run' && table?.status === 'playing' ? (
        <FullScreenTable
          source={source}
          table={table}
          voice={voice}
          notice={notice ?? source.error ?? onItsWay}
          openChat={() => setChatting(true)}
          say={setNotice}
          report={setReported}
          safety={safety}
        />
      ) : (
        <ArcadePage
          title={game ? pick(GAME_NAMES[game]) : copy('Table', 'طاولة')}
          notice={notice ?? source.error ?? onItsWay}
          trailing={controls}
          low={table !== null}
          scrollRef={page}
          columnRef={scroll.column}
        >
          {table ? body(table) : waiting}
        </ArcadePage>
      )}
      {mayChat && <Overheard message={talk.latest} open={() => setChatting(true)} />}
      {table && chatting && <TableChat table={table} close={() => setChatting(false)} />}
      {table && nudged && (
        <NudgeDialog
          roomId={table.id}
          target={nudged}
          close={(text) => {
            setNudged(null);
            if (text) setNotice(text);
          }}
          report={() => {
            setNudged(null);
            setReported(nudged);
          }}
        />
      )}
      <GameIntroModal game={game} />
    </>
  );
}

interface MatchProps {
  source: TableSource;
  table: ArcadeRoom;
  scroll: PageScroll;
  say(notice: string | null): void;
  onPlayer?(seat: ArcadeSeat): void;
}

function Match({ source, table, scroll, say, onPlayer }: MatchProps) {
  const { busy, offline, rematch } = source;
  const { game, status, mySeat, state } = table;
  const { copy, pick } = useArcadeCopy();
  const width = useBoardWidth();
  const playing = status === 'playing';
  const social = isOnlineOnly(game);

  // The result stands below a board that often fills the page.
  const [began] = useState(playing);
  const { showEnd } = scroll;
  useEffect(() => {
    if (began && !playing && !social) showEnd();
  }, [began, playing, social, showEnd]);

  return (
    <>
      {!social && !(playing && hasOwnLines(game)) && (
        <Status text={pick(statusLine(table, offline))} deadline={playing ? state.turnDeadlineAt : null} />
      )}
      {playing && mySeat !== null && state.autoPlaySeats?.includes(mySeat) && (
        <Slanted
          label={copy("I'm back", 'رجعت')}
          icon="hand-left"
          disabled={busy}
          onPress={() => source.play({ action: 'resume' })}
        />
      )}
      <ShowOnPage.Provider value={scroll.show}>
        <Steady
          scroll={scroll}
          edge={social ? 'top' : 'bottom'}
          turn={playing && !social && mySeat !== null ? (table.isMyTurn ? 'mine' : 'others') : undefined}
        >
          <Board
            // Every match on this phone has the same id, and a rematch must not inherit what a board remembers.
            key={offline ? table.matchTiming?.startedAtMs : table.id}
            table={table}
            width={width}
            enabled={table.isMyTurn && !busy}
            busy={busy}
            offline={offline}
            onPlayer={onPlayer}
            play={(move) => {
              say(null);
              buzz();
              source.play(move);
            }}
          />
        </Steady>
      </ShowOnPage.Provider>
      <MatchBar table={table} offline={offline} fail={say} />
      {!playing && rematch && (
        <Slanted label={copy('Play again', 'العب مرة ثانية')} icon="refresh" onPress={rematch} />
      )}
    </>
  );
}
