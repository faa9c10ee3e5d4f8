// A match on this phone while its screen is open: the player's moves at once, the bots' after their pause.
import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import {
  botPause,
  botToPlay,
  createOfflineTable,
  type OfflineRoom,
  type OfflineTableSetup,
  playOffline,
  type SeatWords,
  stepBotSlowly,
} from './offlineRoom';
import { botsPause, tableChance } from './rehearsal';
import type { TableMove, TableSource } from './room';

type Held = Pick<TableSource, 'error'> & { table: OfflineRoom };

export function offlineTable(setup: OfflineTableSetup, names: SeatWords) {
  const random = tableChance();
  const deal = () => createOfflineTable(setup, names, random);
  const held = createStore<Held>({ table: deal(), error: null });
  let open = false;
  /** Calls off the bot that is waiting or thinking. */
  let stopBot = () => {};

  function askBot() {
    stopBot();
    const { table } = held.get();
    if (!open || !botToPlay(table)) return;
    let wanted = true;
    const step = async () => {
      const next = await stepBotSlowly(table, setup.difficulty, random);
      if (wanted) hold(next, held.get().error);
    };
    const timer = setTimeout(step, botsPause() ? botPause(table) : 0);
    stopBot = () => {
      wanted = false;
      clearTimeout(timer);
    };
  }

  function hold(table: OfflineRoom, error: string | null) {
    held.set({ table, error });
    askBot();
  }

  return {
    held,
    /** Lets the bots move until the answered function is called. */
    open() {
      open = true;
      askBot();
      return () => {
        open = false;
        stopBot();
      };
    },
    play(move: TableMove) {
      const room = held.get().table;
      if (room.mySeat === null) return;
      const { table, error } = playOffline(room, room.mySeat, move, random);
      if (error) held.patch({ error: failureMessage(new Error(error)) });
      else hold(table, null);
    },
    rematch: () => hold(deal(), null),
  };
}
