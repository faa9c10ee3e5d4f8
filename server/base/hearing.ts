import type { FastifyRequest } from 'fastify';
import type { WebSocket } from 'ws';
import { BEAT, type Beat, longestSilence } from '@/platform/network/beat';
import { networkOf } from './gate';

const BAD_FRAME = 1008;

const lastTurnOf = new Map<string, Promise<unknown>>();

/** One frame of a network between two looks at everybody else, however many sockets it has. */
function turnOf(network: string): Promise<unknown> {
  const turn = Promise.resolve(lastTurnOf.get(network)).then(() => new Promise(setImmediate));
  lastTurnOf.set(network, turn);
  turn.then(() => lastTurnOf.get(network) === turn && lastTurnOf.delete(network));
  return turn;
}

/**
 * Hears a socket's frames in order. While one is heard the line is paused, so whoever talks faster than we listen keeps
 * the rest on their own side. One that `hear` refuses ends the talk.
 */
export function hearInOrder(
  socket: WebSocket,
  { ip }: FastifyRequest,
  hear: (frame: unknown) => Promise<unknown>,
): void {
  let waiting = 0;
  let heard = Promise.resolve();
  socket.on('message', (data) => {
    if (socket.readyState !== socket.OPEN) return;
    waiting++;
    socket.pause();
    heard = heard
      .then(() => turnOf(networkOf(ip)))
      .then(() => hear(JSON.parse(String(data))))
      .catch(() => socket.close(BAD_FRAME))
      .then(() => {
        if (--waiting === 0) socket.resume();
      });
  });
}

/** Answers once the other end has taken it, or is gone: answers that nobody reads would pile up as well. */
export const sendAndWait = (socket: WebSocket, text: string) =>
  new Promise<void>((taken) => socket.send(text, () => taken()));

const beat = JSON.stringify({ kind: 'beat' } satisfies Beat);

/**
 * Ends a socket whose other end has gone silent, and lets that end know that ours is there: `every` so many
 * milliseconds, which may change.
 */
export function keepBeating(socket: WebSocket, isWelcome = () => true, every = () => BEAT): void {
  let heardAt = performance.now();
  let next = setTimeout(goOn, every());
  function goOn() {
    if (performance.now() - heardAt > longestSilence(every())) return socket.terminate();
    socket.send(beat);
    next = setTimeout(goOn, every());
  }
  socket.on('message', () => {
    if (isWelcome()) heardAt = performance.now();
  });
  socket.on('close', () => clearTimeout(next));
}
