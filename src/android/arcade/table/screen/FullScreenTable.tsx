/*
 * Shows a board that fills the screen and lays the report card over it while there is one. Moves
 * pass from the board through here to `source`, and the controls reach the board as menu entries.
 * The notice and the open report belong to the parent: this component only asks for changes
 * through `say` and `report`, and gets the results back as `notice` and `safety`.
 */
import type { ComponentType, ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Cover } from '@/design/controls/Cover';
import { useArcadeCopy } from '../../ui';
import { useVoiceActions } from '../../voice/VoiceBar';
import type { TableVoice } from '../../voice/voiceStore';
import { useShareCode } from '../lobby/useShareCode';
import {
  type ArcadeRoom,
  type FullScreenBoardProps,
  isOutOfMatch,
  type TableSource,
  type TileRunMenuEntry,
} from '../room';
import { useForfeit } from './Leave';
import type { ReportTarget } from './Safety';

interface FullScreenTableProps {
  Board: ComponentType<FullScreenBoardProps>;
  source: TableSource;
  table: ArcadeRoom;
  voice: TableVoice;
  notice: string | null;
  goBack(): void;
  openChat(): void;
  /** Something was said that has not been read. */
  hasNews: boolean;
  say(notice: string | null): void;
  /**
   * Takes the whole table, or the player picked on the board; null closes the card.
   */
  report(target: ReportTarget | null): void;
  /** The report card, while it is open. */
  safety: ReactNode;
}

/** Such a board leaves no room for the page, so the page's controls become entries of its menu. */
export function FullScreenTable({
  Board,
  source,
  table,
  voice,
  notice,
  goBack,
  openChat,
  hasNews,
  say,
  report,
  safety,
}: FullScreenTableProps) {
  const { busy, offline } = source;
  const { copy } = useArcadeCopy();
  const back = { label: copy('Back to Arcade', 'ارجع للأركيد'), run: goBack };
  const chat = { label: copy('Table chat', 'سوالف الطاولة'), run: openChat, isNew: hasNews };
  // These hooks run for offline tables too, since React needs the same hooks on every render.
  // `menu` decides afterwards which entries are shown.
  const { door, microphone } = useVoiceActions(voice);
  const share = useShareCode(table.code);
  const forfeit = { ...useForfeit(source), destructive: true };
  const reportTable = { label: copy('Report', 'بلّغ'), run: () => report('table') };

  function menu(): TileRunMenuEntry[] {
    if (offline) return [back];
    // A spectator gets neither chat, voice nor forfeit. A seated player with a microphone entry
    // gets seven entries, and six once they are out of the match.
    if (table.mySeat === null) return [back, share, reportTable];
    const talk = microphone ? [chat, microphone, door] : [chat, door];
    return [back, ...talk, share, reportTable, ...(isOutOfMatch(table) ? [] : [forfeit])];
  }

  return (
    <>
      <Board
        table={table}
        busy={busy}
        offline={offline}
        notice={notice ?? voice.error}
        menu={menu()}
        onPlayer={offline ? undefined : report}
        play={(move) => {
          // Cleared before the move is made, so that a notice which the move itself brings is not
          // wiped.
          say(null);
          source.play(move);
        }}
      />
      {safety && (
        <Cover
          form="card"
          beside={copy('Close', 'إغلاق')}
          dim={0.55}
          margin={12}
          onClose={() => report(null)}
          style={styles.sheet}
        >
          <ScrollView>{safety}</ScrollView>
        </Cover>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  sheet: { width: 420, maxWidth: '100%' },
});
