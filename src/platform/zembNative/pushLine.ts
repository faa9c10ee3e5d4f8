import {
  CHANNEL_PATH,
  type DeviceFrame,
  LONGEST_SILENCE,
  type PushMessage,
  type ServerFrame,
  UNREGISTERED,
} from './pushFrames';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 60_000;

interface LineEvents {
  onOpen(): void;
  /** The message is acknowledged once this has succeeded; otherwise it comes again with the next connection. */
  onMessage(message: PushMessage): Promise<void>;
  /** The server does not know this channel. The line has ended. */
  onUnregistered(): void;
}

/** A socket to the push server that comes back by itself until it is ended. */
export function openLine(origin: string, { onOpen, onMessage, onUnregistered }: LineEvents) {
  let socket: WebSocket | undefined;
  /** Waits for a word from the server while there is a socket, and for the next try while there is none. */
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pause = FIRST_PAUSE;
  let greeting: DeviceFrame | undefined;
  let heard = Promise.resolve();

  const isOpen = () => socket?.readyState === WebSocket.OPEN;
  const send = (frame: DeviceFrame) => isOpen() && socket?.send(JSON.stringify(frame));

  function wait(time: number, then: () => void) {
    clearTimeout(timer);
    timer = setTimeout(then, time);
  }

  function end() {
    clearTimeout(timer);
    if (socket) Object.assign(socket, { onopen: null, onmessage: null, onclose: null }).close();
    socket = undefined;
  }

  function tryLater() {
    end();
    wait(pause, connect);
    pause = Math.min(2 * pause, LONGEST_PAUSE);
  }

  async function hear(frame: ServerFrame) {
    if (frame.kind === 'beat') return void send(frame);
    await onMessage(frame.message);
    send({ kind: 'shown', id: frame.message.id });
  }

  function connect() {
    socket = new WebSocket(origin.replace(/^http/, 'ws') + CHANNEL_PATH);
    wait(LONGEST_SILENCE, tryLater);
    socket.onopen = () => {
      if (greeting) send(greeting);
      onOpen();
    };
    socket.onmessage = ({ data }) => {
      pause = FIRST_PAUSE;
      wait(LONGEST_SILENCE, tryLater);
      heard = heard.then(() => hear(JSON.parse(data))).catch(() => {});
    };
    socket.onclose = ({ code }) => {
      if (code !== UNREGISTERED) return tryLater();
      end();
      onUnregistered();
    };
  }

  connect();
  return {
    end,
    /** Asks for deliveries, now and after every reconnect. A line that is down tries again at once. */
    listen(installation: string, auth: string) {
      const isFirst = !greeting;
      greeting = { kind: 'listen', installation, auth };
      if (!socket) connect();
      else if (isFirst) send(greeting);
    },
  };
}
