/*
 * Runs a match between two phones near each other. Start builds the host's or the guest's side and
 * puts it in `table`; the effect then opens the link for it and passes what the link reports to
 * that side, which answers through `send` and `show`. Setting `table` to null, by leaving or by
 * failure, tears the link down again.
 */
import { useEffect, useState } from 'react';
import { useAction } from '@/core/action';
import { inWesternDigits } from '@/core/digits';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { ZembNative } from '@/platform/zembNative';
import { askForNearby, nearbyHost, nearbyJoin, nearbySend, nearbyStop } from '@/platform/zembNative/nearby';
import { useArcadeCopy } from '../ui';
import { type NearbyMatch, newCode, readMessage } from './protocol';
import { guestSide, hostSide, type Side } from './sides';

export interface NearbyTable {
  code: string;
  side: Side;
}

export function useNearby() {
  const { copy } = useArcadeCopy();
  const [typed, setTyped] = useState('');
  const [table, setTable] = useState<NearbyTable | null>(null);
  const [match, setMatch] = useState<NearbyMatch | null>(null);
  const [connected, setConnected] = useState(false);
  const { error: notice, setError: setNotice, run } = useAction();

  const start = (role: 'host' | 'guest') =>
    run(async () => {
      await askForNearby();
      // A guest's code is trimmed and upper-cased, so " ab12 " joins as "AB12".
      const code = role === 'host' ? newCode() : inWesternDigits(typed).trim().toUpperCase();
      const side = (role === 'host' ? hostSide : guestSide)({
        send: (message) => nearbySend(JSON.stringify(message)).catch(() => {}),
        // A match to show means that the other phone has been heard, so this also counts as
        // connected.
        show(shown) {
          setConnected(true);
          setMatch(shown);
        },
      });
      setTyped(code);
      setMatch(null);
      setConnected(false);
      setTable({ code, side });
    });

  const giveUp = useLatest((attempt: NearbyTable, failure: unknown) => {
    // Each start makes a new table object, so a failure that arrives after leaving or starting
    // anew is told by identity and dropped.
    if (attempt !== table) return;
    setTable(null);
    setNotice(failureMessage(failure, copy('Please try again.', 'حاول مرة ثانية.')));
  });

  useEffect(() => {
    if (!table) return;
    const { code, side } = table;
    // Listening begins before hosting or joining, so that no early event is missed.
    const listener = ZembNative.addListener('nearby', ({ type, data }) => {
      if (type === 'error') return setNotice(failureMessage(new Error(data)));
      if (type === 'disconnected') return setConnected(false);
      if (type === 'connected') {
        // An earlier try may have failed.
        setNotice(null);
        return side.connected();
      }
      const message = readMessage(data);
      if (message) side.hear(message);
    });
    (side.seat === 0 ? nearbyHost : nearbyJoin)(code).catch((failure) => giveUp(table, failure));
    return () => {
      listener.remove();
      nearbyStop().catch(() => {});
    };
  }, [table, setNotice, giveUp]);

  return { typed, setTyped, table, match, connected, notice, start, leave: () => setTable(null) };
}
