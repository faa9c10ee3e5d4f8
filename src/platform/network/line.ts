import { BEAT, type Beat, longestSilence } from './beat';
import { closeSocket } from './closeSocket';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;
const LATE = 10_000;

interface LineEvents<Frame> {
  onOpen(): void;
  /** Each frame waits for the one before. */
  onFrame(frame: Exclude<Frame, Beat>): unknown;
  /** The line has broken and comes back by itself, unless this answers that it has ended. */
  onBreak?(code?: number): boolean | undefined;
}

/**
 * A socket to the server that comes back by itself until it is ended. Frames are JSON, and beats are answered here;
 * `beat` is how often one comes.
 */
export function openLine<Frame extends { kind: string }>(
  address: string,
  { onOpen, onFrame, onBreak }: LineEvents<Frame>,
  beat = BEAT,
) {
  let socket: WebSocket | undefined;
  /** Waits for a word from the server while there is a socket, and for the next try while there is none. */
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pause = FIRST_PAUSE;
  let heard = Promise.resolve();
  let heardAt = 0;
  const waiting = new Set<() => void>();

  const isOpen = () => socket?.readyState === WebSocket.OPEN;
  const send = (frame: object) => isOpen() && socket?.send(JSON.stringify(frame));

  function wait(time: number, then: () => void) {
    clearTimeout(timer);
    timer = setTimeout(then, time);
  }

  function end() {
    clearTimeout(timer);
    if (socket) closeSocket(Object.assign(socket, { onmessage: null, onclose: null }));
    socket = undefined;
  }

  function tryLater(code?: number) {
    end();
    if (onBreak?.(code)) return;
    wait(pause, connect);
    pause = Math.min(2 * pause, LONGEST_PAUSE);
  }

  async function hear(frame: Frame | Beat) {
    if (frame.kind === 'beat') send(frame);
    else await onFrame(frame as Exclude<Frame, Beat>);
  }

  function connect() {
    socket = new WebSocket(address.replace(/^http/, 'ws'));
    heardAt = Date.now();
    wait(longestSilence(BEAT), tryLater);
    socket.onopen = () => {
      onOpen();
      for (const goOn of waiting) goOn();
      waiting.clear();
    };
    socket.onmessage = ({ data }) => {
      pause = FIRST_PAUSE;
      heardAt = Date.now();
      wait(longestSilence(beat), tryLater);
      heard = heard.then(() => hear(JSON.parse(data))).catch(() => {});
    };
    socket.onclose = ({ code }) => tryLater(code);
  }

  connect();
  return {
    end,
    send,
    /**
     * A line that is down tries again at once, and so does one whose beat is late: no timer counts a phone's sleep. One that
     * is silent since the connection was `lost` may be dead without knowing.
     */
    hurry(lost = 0) {
      // After the clock was set back, nobody can tell how long the line has been silent.
      if (socket && heardAt > lost && Math.abs(Date.now() - heardAt) < beat + LATE) return;
      end();
      connect();
    },
    /** Ends once the line is up. */
    up: () => (isOpen() ? Promise.resolve() : new Promise<void>((resolve) => waiting.add(resolve))),
  };
}
