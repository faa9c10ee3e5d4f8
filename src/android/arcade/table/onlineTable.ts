// A table on the server as this phone follows it: the newest room seen, and one action at a time.
import { type RequestOptions, request } from '@/core/api';
import { failureKind, failureMessage, hasStatus } from '@/core/failure';
import { KEY_HEADER, sendingKey } from '@/core/outgoing/key';
import { createStore } from '@/core/store';
import { within } from '@/core/time/within';
import { isOnlineOnly } from '../catalogue';
import type { Seat } from '../seats';
import {
  type ArcadeRoom,
  isNight,
  roomPath,
  type SeatAction,
  type SentSeat,
  type SentStart,
  type TableMove,
  type TableSource,
} from './room';

/** No room is read while an action is on its way, so one that gets no answer would freeze the table. */
const ACTION_LIMIT_MS = 8000;
/** A failure in a town goes by itself, but the next read would take it away before it was read. */
const READABLE_MS = 4000;
/** By night no button rests while a choice is on its way. These may be changed, and the last one counts. */
const CHANGED_BY_NIGHT = ['night_kill', 'night_save'];

const timeless = (room: ArcadeRoom) =>
  JSON.stringify(room, (field, value) => (field === 'serverNowMs' ? undefined : value));

/** An overtaken answer never replaces the held room, nor does the same room at a later time: nothing is redrawn. */
export function roomToHold(held: ArcadeRoom | null, arrived: ArcadeRoom, isFresh = false): ArcadeRoom {
  if (held?.id !== arrived.id || held.version < arrived.version) return arrived;
  const isOvertaken = !isFresh && held.version > arrived.version;
  return isOvertaken || timeless(held) === timeless(arrived) ? held : arrived;
}

type Held = Pick<TableSource, 'table' | 'error' | 'busy'>;

/** `id` may be a typed code as well: the server knows a table by either. */
export function onlineTable(id: string) {
  const held = createStore<Held>({ table: null, error: null, busy: false });
  /** The latest action, until it has come to its end. */
  let underWay: Promise<void> | undefined;
  /** The last choice of a night, which may still wait for the one before it. */
  let choice: TableMove | undefined;
  /** Why a read or an action failed without the server's word. The next read takes it back; a refusal stays. */
  let passingFailure: string | null = null;
  let readable = { until: 0, byNight: false };
  /** The last action. Done again on the same room it is the same one: it may have come through unheard, and counts once. */
  let last = { deed: '', key: '' };

  const change = held.patch;

  async function take(path: string, options?: RequestOptions) {
    const before = held.get().table;
    const { room } = await request<{ room: ArcadeRoom }>(path, options);
    const { table } = held.get();
    // What was asked for since the held room came is no older, though a server that got its backup counts from less.
    change({ table: roomToHold(table, room, table === before) });
  }

  async function readNow() {
    try {
      await take(roomPath(id));
      if (Date.now() < readable.until && mayTell(readable.byNight)) return;
      const { table, error } = held.get();
      // Whoever found the table full and now watches has no next action that would take it back.
      const watches = table?.mySeat === null && table.status !== 'lobby';
      if (watches || error === passingFailure) change({ error: null });
      passingFailure = null;
    } catch (failure) {
      passingFailure = failureMessage(failure);
      change({ error: passingFailure });
      // The match has begun without the viewer, or a block has shut them out: its lobby would go on offering seats.
      const visits = held.get().table?.mySeat === null;
      if (hasStatus(failure, 403) || (visits && hasStatus(failure, 404))) change({ table: null });
    }
  }

  async function read() {
    if (!held.get().busy) await readNow();
  }

  function isNightHere(): boolean {
    const { table } = held.get();
    return table !== null && isNight(table.game, table.state.phase);
  }

  /** By day it would tell the others who had something to do by night. */
  const mayTell = (failedByNight: boolean) => !failedByNight || isNightHere();

  async function act(word: string, body: object, unasked: boolean) {
    const byNight = isNightHere();
    change({ busy: true });
    const deed = JSON.stringify([word, body, held.get().table?.version]);
    if (deed !== last.deed) last = { deed, key: sendingKey() };
    try {
      const headers = { [KEY_HEADER]: last.key };
      await within(ACTION_LIMIT_MS, (signal) =>
        take(`${roomPath(id)}/${word}`, { method: 'POST', body, signal, headers, again: true }),
      );
      change({ error: null });
    } catch (failure) {
      const error = failureMessage(failure);
      await readNow();
      if (!unasked && mayTell(byNight)) {
        const { table } = held.get();
        // It would stand until the next deed. Who votes too late has one by night or not, by their role.
        const passes = table !== null && table.status !== 'lobby' && isOnlineOnly(table.game);
        if (passes || ['noConnection', 'passing'].includes(failureKind(failure))) passingFailure = error;
        if (passes) readable = { until: Date.now() + READABLE_MS, byNight };
        change({ error });
      }
    }
    change({ busy: false });
  }

  async function send(word: string, body: object, unasked = false) {
    if (held.get().busy) return;
    underWay = act(word, body, unasked);
    await underWay;
  }

  return {
    held,
    read,
    async play(move: TableMove, unasked?: boolean) {
      // That has been asked and confirmed, perhaps while a card was still on its way, or a choice waited for another.
      while (move.action === 'forfeit' && held.get().busy) await underWay;
      if (held.get().busy && !move.yields && CHANGED_BY_NIGHT.includes(move.action)) {
        choice = move;
        await underWay;
        // By day its refusal would tell who has a role.
        if (move !== choice || !isNightHere()) return;
      }
      await send('action', { ...move, version: held.get().table?.version }, unasked);
    },
    start: (fillBots: boolean, mode?: string) => send('start', { fillBots, mode } satisfies SentStart),
    join: () => send('join', {}),
    seat: (action: SeatAction, seatIndex: Seat) => send('seat', { action, seatIndex } satisfies SentSeat),
  };
}
