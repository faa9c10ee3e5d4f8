// A page has no Bluetooth: what is nearby is another tab of the same browser.
import { randomUuid } from '../system/random';
import { emit } from './events';

const KNOCK_MS = 500;

/** A guest knocks until a host without a guest welcomes it. */
interface Note {
  kind: 'knock' | 'welcome' | 'message' | 'bye';
  from: string;
  to?: string;
  text?: string;
}

let line: { send(text: string): void; close(): void } | undefined;

function open(code: string, hosting: boolean) {
  line?.close();
  const channel = new BroadcastChannel(`zemb.nearby.${code}`);
  const me = randomUuid();
  let peer: string | undefined;
  const post = (kind: Note['kind'], text?: string) => channel.postMessage({ kind, from: me, to: peer, text });
  const knocking = hosting ? undefined : setInterval(() => peer || post('knock'), KNOCK_MS);

  channel.onmessage = ({ data: { kind, from, to, text = '' } }: MessageEvent<Note>) => {
    const meets = hosting ? kind === 'knock' : kind === 'welcome' && to === me;
    if (!peer && meets) {
      peer = from;
      if (hosting) post('welcome');
      emit('nearby', { type: 'connected', data: '' });
    } else if (from === peer && kind === 'message') {
      emit('nearby', { type: 'message', data: text });
    } else if (from === peer && kind === 'bye') {
      peer = undefined;
      emit('nearby', { type: 'disconnected', data: '' });
    }
  };

  function close() {
    post('bye');
    clearInterval(knocking);
    removeEventListener('pagehide', leave);
    channel.close();
    line = undefined;
  }

  /** The page may come back by the browser's Back, as it stood, and then plays on. */
  function leave() {
    close();
    const comeBack = () => {
      emit('nearby', { type: 'disconnected', data: '' });
      open(code, hosting);
    };
    addEventListener('pageshow', comeBack, { once: true });
  }
  addEventListener('pagehide', leave);
  line = { send: (text) => post('message', text), close };
}

export const askForNearby = async (): Promise<void> => {};
export const nearbyHost = async (code: string): Promise<void> => open(code, true);
export const nearbyJoin = async (code: string): Promise<void> => open(code, false);
export const nearbySend = async (text: string): Promise<void> => line?.send(text);
export const nearbyStop = async (): Promise<void> => line?.close();
