import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { TapSubject } from '@/platform/touch/secondTap';
import { Board } from '../../boards/Board';
import { useBoardWidth } from '../../boards/useBoardWidth';
import { TurnClock } from '../../cards/lines';
import { isOnlineOnly, tableFacts } from '../../catalogue';
import { buzz, Caption, Slanted, useArcadeCopy } from '../../ui';
import { ShowOnPage } from '../InSight';
import {
  type ArcadeRoom,
  type ArcadeSeat,
  isNight,
  isPassAndPlay,
  isSecret,
  type TableSource,
} from '../room';
import { MatchBar } from './MatchBar';
import { Status } from './Status';
import { Steady } from './Steady';
import { leaversLine, statusLine } from './standing';
import type { PageScroll } from './usePageScroll';

/** The page stays with the board for as long, or nobody would see what has won, nor the last score. */
const LAST_MOVE_MS = 1500;

interface MatchProps {
  source: TableSource;
  table: ArcadeRoom;
  scroll: PageScroll;
  /** Nothing on the board answers yet (`useUnread`). */
  unread: boolean;
  say(notice: string | null): void;
  onPlayer?(seat: ArcadeSeat): void;
}

/** A match under way, or its result, with all that belongs to its board. */
export function Match({ source, table, scroll, unread, say, onPlayer }: MatchProps) {
  const { offline, rematch } = source;
  const busy = source.busy || unread;
  const { game, status, mySeat, state } = table;
  const { copy, pick } = useArcadeCopy();
  const width = useBoardWidth();
  const playing = status === 'playing';
  const social = isOnlineOnly(game);

  // The result stands below a board that often fills the page, but above a town.
  const [began] = useState(playing);
  useAfter(playing, began && !playing ? LAST_MOVE_MS : null, social ? scroll.showTop : scroll.showEnd);
  // What the night has brought stands there, and a page still scrolled down would tell who had something to do by night.
  const awake = social && !isNight(game, state.phase);
  const { showTop } = scroll;
  useEffect(() => {
    if (awake) showTop();
  }, [awake, showTop]);

  const name = leaversLine(table);
  const standing = !social && !(playing && tableFacts(game)?.ownLines) && (
    <View>
      <Status text={pick(statusLine(table, offline))}>
        {playing && <TurnClock table={table} size={14} />}
      </Status>
      {!!name && (
        <Caption text={copy('{name} forfeited', 'انسحاب {name}', { name })} style={styles.leavers} />
      )}
    </View>
  );

  return (
    <>
      {playing && standing}
      <ShowOnPage.Provider value={scroll.show}>
        <Steady
          scroll={scroll}
          edge={social ? 'top' : 'bottom'}
          turn={playing && !social && mySeat !== null ? (table.isMyTurn ? 'mine' : 'others') : undefined}
        >
          {/* The same button means another thing in the next phase, and is the next player's on a shared phone. */}
          <TapSubject quick value={`${state.phase} ${isPassAndPlay(table, offline) && table.turnSeat}`}>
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
                if (!isSecret(table, move)) buzz();
                source.play(move);
              }}
            />
          </TapSubject>
        </Steady>
      </ShowOnPage.Provider>
      {/* The board has scrolled away by now, and the card below names no bot. */}
      {!playing && standing}
      <MatchBar table={table} offline={offline} fail={say} />
      {!playing && rematch && (
        <Slanted label={copy('Play again', 'العب مرة ثانية')} icon="refresh" onPress={rematch} />
      )}
    </>
  );
}

const styles = StyleSheet.create({ leavers: { textAlign: 'center' } });
