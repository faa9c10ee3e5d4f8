/*
 * Lays out the page of a table from top to bottom and picks its middle part by the status: the
 * lobby, the match with its result, or a note that the table was closed. A game missing from the
 * catalogue gets a substitute for that part, while the parts around it remain. Whether the table
 * still counts as unread is worked out once here, then blocks touches on the page and is passed on
 * to the match.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { UnknownGame } from '../../boards/Board';
import { isOnlineOnly, tableFacts } from '../../catalogue';
import { Caption, Card, ParticleBurst, useArcadeCopy } from '../../ui';
import { VOICE_AVAILABLE } from '../../voice/useVoice';
import { VoiceBar } from '../../voice/VoiceBar';
import type { TableVoice } from '../../voice/voiceStore';
import { Lobby } from '../lobby/Lobby';
import type { ArcadeRoom, ArcadeSeat, TableSource } from '../room';
import { Leave } from './Leave';
import { Match } from './Match';
import { Players } from './Players';
import { Steady } from './Steady';
import type { PageScroll } from './usePageScroll';
import { useUnread } from './useUnread';

interface TableContentProps {
  source: TableSource;
  table: ArcadeRoom;
  scroll: PageScroll;
  voice: TableVoice;
  /** Every further one is celebrated. */
  wins: number;
  /** The report card, while it is open. */
  safety: ReactNode;
  say(notice: string | null): void;
  report(seat: ArcadeSeat): void;
  nudge(seat: ArcadeSeat): void;
}

/** The page of a table, from its players to the way out. */
export function TableContent({
  source,
  table,
  scroll,
  voice,
  wins,
  safety,
  say,
  report,
  nudge,
}: TableContentProps) {
  const { offline } = source;
  const { copy } = useArcadeCopy();
  const { status, mySeat } = table;
  const unread = useUnread(table);
  // Undefined for a game the catalogue does not have, hence the optional access below.
  const known = tableFacts(table.game);
  // On the board, pressing a player nudges them only in a game that has nudges, during play, and
  // for somebody seated. In all other cases it opens the report. The row of players above the
  // board does not use this and leads to the report.
  const pickPlayer = known?.nudges && status === 'playing' && mySeat !== null ? nudge : report;
  // A finished match still counts, because its board stays on the page with the result.
  const underWay = status === 'playing' || status === 'finished';
  // The row of players is left out for online-only games, and during a match whose game has its
  // own lines. The returned fee is mentioned only if the table had one, match timing is set and
  // the viewer has a seat numbered 0 or higher.
  return (
    <View style={[styles.page, unread && styles.unread]}>
      {!isOnlineOnly(table.game) && !(underWay && known?.ownLines) && (
        <Players table={table} onPlayer={offline ? undefined : report} />
      )}
      {safety}
      {VOICE_AVAILABLE && !offline && mySeat !== null && status !== 'canceled' && (
        <VoiceBar voice={voice} table={table} />
      )}
      {mySeat === null && status === 'playing' && (
        <Caption text={copy("You're watching this table.", 'أنت تتفرج على هذي الطاولة.')} />
      )}
      {!known && <UnknownGame />}
      {known && status === 'lobby' && (
        <Steady scroll={scroll} edge="top">
          <Lobby source={source} table={table} />
        </Steady>
      )}
      {known && status === 'canceled' && (
        <Card>
          <Caption text={copy('This table was closed.', 'تسكّرت هذي الطاولة.')} />
          {!!table.entryFee && table.matchTiming && mySeat !== null && mySeat >= 0 && (
            <Caption
              text={copy('Your {fee} coins came back.', 'رجعت لك رسومك، {fee} كوين.', {
                fee: table.entryFee,
              })}
            />
          )}
        </Card>
      )}
      {known && underWay && (
        <Match
          source={source}
          table={table}
          scroll={scroll}
          unread={unread}
          say={say}
          onPlayer={offline ? undefined : pickPlayer}
        />
      )}
      {!offline && <Leave source={source} table={table} fail={say} />}
      <ParticleBurst trigger={wins} count={18} spread={110} />
    </View>
  );
}

/**
 * While unread, the whole page takes no touches, the way out at its foot included.
 */
const styles = StyleSheet.create({ page: { gap: 16 }, unread: { pointerEvents: 'none' } });
