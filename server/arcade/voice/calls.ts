// Who is in the voice of which table. The server only introduces them to each other: it never hears a word.
import type { FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { BEAT_MS, type FromServer, type IceServer, type ToServer } from '@/platform/voice/signals';
import { clock } from '../../base/clock';
import { type House, perHouse } from '../../base/house';
import { schemaOf } from '../../base/schema';
import { newId } from '../../base/store';
import { signedIn } from '../../base/viewer';
import type { Table } from '../table';
import { areTogether, inBooth, voiceOf } from './voiceRooms';

/** Far more than calling eleven others takes. */
const MESSAGES_A_BEAT = 1000;
const POLICY_VIOLATION = 1008;

const said = schemaOf<ToServer>()(
  z.discriminatedUnion('t', [
    z.object({ t: z.literal('speaking'), on: z.boolean() }),
    z.object({
      t: z.literal('signal'),
      to: z.string().max(64),
      signal: z.discriminatedUnion('type', [
        z.object({ type: z.enum(['offer', 'answer']), sdp: z.string().max(16_000) }),
        z.object({
          type: z.literal('candidate'),
          candidate: z.string().max(1000),
          sdpMid: z.string().max(32).nullish(),
          sdpMLineIndex: z.int().min(0).nullish(),
        }),
      ]),
    }),
  ]),
);

export interface Guest {
  userId: string;
  name: string;
  /** Those with whom a block stands, from either side. */
  hiddenIds: string[];
  iceServers: IceServer[];
  /** The one that asked to be let in: the voice ends with its sign-in. */
  request: FastifyRequest;
}

interface Caller extends Guest {
  /** New in every voice room, so that nothing meant for an old link reaches a new one. */
  identity: string;
  socket: WebSocket;
  /** None until they have been let into one. */
  roomName?: string;
  muted?: boolean;
  speaking?: boolean;
  micMuted?: boolean;
  /** The members as they were last told of them. */
  told?: string;
}

/** By table, its callers by user. */
const callsOf = perHouse(() => new Map<string, Map<string, Caller>>());

type Call = Map<string, Caller>;

const tell = ({ socket }: Caller, message: FromServer) => socket.send(JSON.stringify(message));

/** Everybody whom a caller hears, themselves included. */
const around = (call: Call, caller: Caller): Caller[] =>
  [...call.values()].filter(
    (other) =>
      areTogether(other.roomName, caller.roomName) &&
      !other.hiddenIds.includes(caller.userId) &&
      !caller.hiddenIds.includes(other.userId),
  );

function tellMembers(call: Call, caller: Caller, always = false) {
  const members = around(call, caller).map(
    ({ identity, name, muted = false, speaking = false, micMuted }) => ({
      identity,
      name,
      muted,
      speaking: speaking && !muted && !micMuted,
    }),
  );
  const told = JSON.stringify(members);
  if (told === caller.told && !always) return;
  caller.told = told;
  tell(caller, { t: 'members', members });
}

/** Only to those around whom something has changed. */
function announce(call: Call) {
  for (const caller of call.values()) tellMembers(call, caller);
}

/** Puts every caller where the table has them now: nobody stays in a team's room by not asking again. */
export function seatCallers(house: House, table: Table): void {
  const call = callsOf(house).get(table.id);
  if (!call) return;
  let changed = false;
  for (const caller of call.values()) {
    const voice = voiceOf(table, caller.userId);
    const muted = voice?.voiceModMuted || voice?.hushed || false;
    if (voice?.roomName === caller.roomName && muted === caller.muted) continue;
    changed = true;
    caller.muted = muted;
    if (!voice) {
      call.delete(caller.userId);
      caller.socket.close();
    } else if (voice.roomName !== caller.roomName) {
      Object.assign(caller, { roomName: voice.roomName, identity: newId() });
      // One who is still to be moved is not called.
      const others = around(call, caller)
        .filter((other) => other !== caller && voiceOf(table, other.userId)?.roomName === other.roomName)
        .map(({ identity }) => identity);
      tell(caller, { t: 'welcome', others, iceServers: caller.iceServers });
    }
  }
  if (changed) announce(call);
}

/**
 * The booth may end in mid-sentence. What was meant for one stays there: the town hears neither of the two again before
 * they have unmuted. `before`: who was in it.
 */
export function hushLeavers(house: House, table: Table, before: string[]): void {
  const now = inBooth(table);
  const call = callsOf(house).get(table.id);
  const talked = before.every((id) => call?.has(id)) ? before : [];
  const hushed = [...(table.hushedIds ?? []), ...talked].filter((id) => !now.includes(id));
  if (hushed.length || table.hushedIds) table.hushedIds = [...new Set(hushed)];
}

/** Changes what is known of one caller, if they are in the call, and tells everybody. */
export function changeCaller(
  house: House,
  tableId: string,
  userId: string,
  change: (caller: Caller) => unknown,
) {
  const call = callsOf(house).get(tableId);
  const caller = call?.get(userId);
  if (!call || !caller) return;
  change(caller);
  announce(call);
}

/** Two people hear each other at no table any more. */
export function partVoices(house: House, one: string, other: string): void {
  for (const [tableId] of callsOf(house)) {
    changeCaller(house, tableId, one, ({ hiddenIds }) => hiddenIds.push(other));
  }
}

/** Serves the socket of somebody who sits at the table, until it closes. */
export function admit(house: House, table: Table, guest: Guest, socket: WebSocket): void {
  const calls = callsOf(house);
  const call: Call = calls.get(table.id) ?? new Map();
  const caller: Caller = { ...guest, identity: '', socket };
  const isIn = () => call.get(guest.userId) === caller;
  // One voice for a person: their other device, tab or table gives way.
  for (const each of calls.values()) each.get(guest.userId)?.socket.close();
  calls.set(table.id, call.set(guest.userId, caller));
  seatCallers(house, table);

  let answered = true;
  let messages = 0;
  const stopBeating = clock.every(BEAT_MS, () => {
    if (!answered) return socket.terminate();
    [answered, messages] = [false, 0];
    signedIn(house, guest.request).catch(() => socket.terminate());
    socket.ping();
    tellMembers(call, caller, true);
  });
  socket.on('pong', () => {
    answered = true;
  });

  function hear(message: ToServer) {
    if (message.t === 'speaking') {
      caller.speaking = message.on;
      return announce(call);
    }
    const other = around(call, caller).find(({ identity }) => identity === message.to);
    if (other) tell(other, { t: 'signal', from: caller.identity, signal: message.signal });
  }

  socket.on('message', (data) => {
    messages += 1;
    if (messages > MESSAGES_A_BEAT) return socket.close(POLICY_VIOLATION);
    try {
      if (isIn()) hear(said.parse(JSON.parse(String(data))));
    } catch {
      socket.close(POLICY_VIOLATION);
    }
  });

  socket.on('close', () => {
    stopBeating();
    if (isIn()) call.delete(guest.userId);
    if (call.size === 0 && calls.get(table.id) === call) calls.delete(table.id);
    announce(call);
  });
}
