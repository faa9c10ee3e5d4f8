/*
 * Holds the state around a table and chooses its layout: a full-screen board while a game that has
 * one is being played, the scrolling page otherwise. Notice, report target, nudged seat and chat
 * tab live here, so they outlast a change between the two layouts. Children set them through the
 * callbacks passed down, and the dialogs and the chat are drawn beside whichever layout is up. The
 * hooks run before the table has loaded and are given null until then.
 */
import { useEffect, useState } from 'react';
import { useAfter } from '@/core/time/debounce';
import { Loading } from '@/design/controls/Loading';
import { zuiKinds } from '@/design/theme';
import { SilentTaps } from '@/platform/touch/silentTaps';
import { FULL_SCREEN_BOARDS } from '../../boards/Board';
import { GAME_NAMES, isArcadeGame } from '../../catalogue';
import { channelShown } from '../../chat/channels';
import { NudgeDialog } from '../../chat/NudgeDialog';
import { Overheard } from '../../chat/Overheard';
import { TableChat } from '../../chat/TableChat';
import { PrivateNews } from '../../chat/usePrivateNews';
import { useTalk } from '../../chat/useTalk';
import { GameIntroModal } from '../../guide/GameIntroModal';
import { RulesButton } from '../../guide/RulesButton';
import { SettingsButton } from '../../rewards/SettingsButton';
import { whisperPartner } from '../../social/channels';
import { ArcadePage, IconButton, Slanted, useArcadeCopy, useStayingAwake } from '../../ui';
import { useVoice } from '../../voice/useVoice';
import { WayIn } from '../lobby/Lobby';
import { type ArcadeRoom, type ArcadeSeat, isNight, type TableChatChannel, type TableSource } from '../room';
import { FullScreenTable } from './FullScreenTable';
import { useWayOut } from './Leave';
import { type ReportTarget, Safety } from './Safety';
import { TableContent } from './TableContent';
import { usePageScroll } from './usePageScroll';
import { useAutoMove, useReactions } from './useReactions';
import { WayBack } from './WayBack';

/** An action without an answer for so long is said to be on its way. */
const LATE_MS = 600;

/**
 * True once an action has lasted 600 ms, until it ends. An answer after 400 ms shows nothing; one
 * after 900 ms has the words up for the last 300.
 */
function useLate(acting: boolean): boolean {
  const [late, setLate] = useState(false);
  useEffect(() => {
    // Cleared when the action ends, or the next one would count as late from its first moment.
    if (!acting) setLate(false);
  }, [acting]);
  useAfter(acting, acting ? LATE_MS : null, () => setLate(true));
  // The effect above runs only after the render in which the action ends. Checking both hides the
  // words in that same render.
  return acting && late;
}

/** The one screen on which every table is played, whether the server keeps it or this phone. */
export function TableScreen({ source }: { source: TableSource }) {
  const { table, offline } = source;
  const { copy, pick } = useArcadeCopy();
  const [notice, setNotice] = useState<string | null>(null);
  // Null while no report card is open.
  const [reported, setReported] = useState<ReportTarget | null>(null);
  const [nudged, setNudged] = useState<ArcadeSeat | null>(null);
  /** The tab chosen in the chat, while that lies open. */
  const [tab, setTab] = useState<TableChatChannel | null>(null);
  // A spectator may chat only where the table allows spectators outright; a missing setting counts
  // as no.
  const mayChat = table !== null && !offline && (table.mySeat !== null || table.allowSpectators === true);
  // The last argument is the channel being shown at the moment, or an empty value while the chat
  // is closed.
  const talk = useTalk(mayChat ? table : null, table && tab && channelShown(table, tab));
  const openChat = () => setTab(talk.firstTab);
  const voice = useVoice(offline ? null : table);
  // A count rather than a flag: the burst on the page is triggered by its change, so a second win
  // is celebrated too.
  const wins = useReactions(source);
  useStayingAwake(table?.status === 'playing' ? table.version : null);
  useAutoMove(source);
  const goBack = useWayOut(source);

  // A table kept by this phone never counts as acting, so it neither shows the sending line nor
  // clears a notice that way.
  const acting = !offline && source.busy;
  // Whoever is near would see and hear who has something to do by night.
  const asleep = table !== null && isNight(table.game, table.state.phase);
  // At night the line is held back, since it would show that this player has just done something.
  const onItsWay = useLate(acting && !asleep) ? copy('Sending…', 'جاري الإرسال…') : null;
  useEffect(() => {
    // An old notice would stand in front of the refusal of a join, a start or a forfeit.
    if (acting) setNotice(null);
  }, [acting]);

  // The report card opens at the top of the page, which a long board has often scrolled away.
  const scroll = usePageScroll();
  const { page, showTop } = scroll;
  // Runs again when the target changes, so a second report started from further down also brings
  // its card into sight.
  useEffect(() => {
    if (reported) showTop();
  }, [reported, showTop]);

  // Null while loading and for an unknown game; the title then falls back to a general word.
  const game = table && isArcadeGame(table.game) ? table.game : null;
  // Only during play: in the lobby and after the end such a game uses the ordinary page, where the
  // result is shown.
  const FullScreenBoard = table?.status === 'playing' && FULL_SCREEN_BOARDS[table.game];
  // One element for both layouts. Its key is the target, so turning from one player to another
  // starts a new card and does not carry over the first one's state.
  const safety = table && reported && (
    <Safety
      key={reported === 'table' ? reported : reported.seatIndex}
      table={table}
      target={reported}
      close={(text) => {
        // A cancelled report passes null, which also takes away whatever notice stood there.
        setReported(null);
        setNotice(text);
      }}
    />
  );

  // One line serves three sources. A notice set here goes before the source's error, and that
  // before the line about sending.
  return (
    <SilentTaps value={asleep}>
      {table && FullScreenBoard ? (
        <FullScreenTable
          Board={FullScreenBoard}
          source={source}
          table={table}
          voice={voice}
          notice={notice ?? source.error ?? onItsWay}
          goBack={goBack}
          openChat={openChat}
          hasNews={talk.isNew}
          say={setNotice}
          report={setReported}
          safety={safety}
        />
      ) : (
        <ArcadePage
          title={game ? pick(GAME_NAMES[game]) : copy('Table', 'طاولة')}
          notice={notice ?? source.error ?? onItsWay}
          pinned={<WayBack source={source} />}
          goBack={goBack}
          trailing={
            <Controls
              table={table}
              openChat={mayChat ? openChat : undefined}
              hasNews={talk.isNew}
              report={offline ? undefined : () => setReported('table')}
            />
          }
          foot={table?.canJoin && <WayIn source={source} table={table} />}
          low={table !== null && table.status !== 'canceled'}
          scrollRef={page}
          columnRef={scroll.column}
        >
          {table ? (
            <PrivateNews.Provider value={talk.secretTab}>
              <TableContent
                source={source}
                table={table}
                scroll={scroll}
                voice={voice}
                wins={wins}
                safety={safety}
                say={setNotice}
                report={setReported}
                nudge={setNudged}
              />
            </PrivateNews.Provider>
          ) : source.error ? (
            <Slanted label={copy('Try again', 'حاول مرة ثانية')} icon="refresh" onPress={source.retry} />
          ) : (
            <Loading kind="grid" />
          )}
        </ArcadePage>
      )}
      {table && mayChat && (
        <Overheard
          message={talk.latest}
          // A whisper that begins meanwhile then shows at once: its words would be missed.
          open={() => setTab(whisperPartner(table) === null ? 'whisper' : 'town')}
        />
      )}
      {table && tab && <TableChat table={table} tab={tab} chooseTab={setTab} close={() => setTab(null)} />}
      {table && nudged && (
        <NudgeDialog
          roomId={table.id}
          target={nudged}
          close={(text) => {
            // Unlike the report card, this dialog leaves the present notice alone when it closes
            // without a text.
            setNudged(null);
            if (text) setNotice(text);
          }}
          report={() => {
            // The dialog gives way to the report card for the same seat. The seat can still be
            // read after the reset, because this render's value does not change.
            setNudged(null);
            setReported(nudged);
          }}
        />
      )}
      <GameIntroModal game={game} />
    </SilentTaps>
  );
}

/**
 * A handler left out removes its button: chat where the viewer may not chat, and the report at an
 * offline table.
 */
interface ControlsProps {
  table: ArcadeRoom | null;
  openChat?(): void;
  /** Something was said that has not been read. */
  hasNews: boolean;
  report?(): void;
}

/**
 * Settings are there even before the table has loaded; the rules and the report wait for it. News
 * shows in the icon's shape and tint, and in a hint for those who cannot see them.
 */
function Controls({ table, openChat, hasNews, report }: ControlsProps) {
  const { copy } = useArcadeCopy();
  return (
    <>
      {table && <RulesButton game={table.game} />}
      <SettingsButton />
      {openChat && (
        <IconButton
          icon={hasNews ? 'chatbubble' : 'chatbubble-outline'}
          tint={hasNews ? zuiKinds.reaction : undefined}
          label={copy('Table chat', 'سوالف الطاولة')}
          hint={hasNews ? copy('Something is new', 'وصلك جديد') : undefined}
          onPress={openChat}
        />
      )}
      {table && report && <IconButton icon="flag-outline" label={copy('Report', 'بلّغ')} onPress={report} />}
    </>
  );
}
