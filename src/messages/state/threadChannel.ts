import { RealtimeClient, type RealtimeClientOptions } from '@supabase/realtime-js';
import { request } from '@/core/api';
import { wait } from '@/core/time/wait';
import { listeningUntil } from '@/platform/listeningUntil';
import { type RealtimeConfig, THREAD_EVENTS } from './records';

/** The client asks at every heartbeat; a token lives an hour. */
const TOKEN_KEPT_MS = 30 * 60_000;
const DRAWING_MS = 100;

function tokenSource(signal: AbortSignal): () => Promise<string> {
  let held: { token: string; at: number } | undefined;
  return async () => {
    if (held && Math.abs(Date.now() - held.at) < TOKEN_KEPT_MS) return held.token;
    const { token } = await request<{ token?: string }>('/api/auth/token', { signal });
    if (!token) throw new Error('Realtime authentication is unavailable.');
    held = { token, at: Date.now() };
    return token;
  };
}

/** The library may close a chat's line while it still connects, and Android would leave that one open. */
const closable = () =>
  class extends WebSocket {
    override close(): void {
      // Once the library heard that it is open, it would connect anew.
      this.onopen = null;
      this.addEventListener('open', () => super.close());
      super.close();
    }
  } as unknown as RealtimeClientOptions['transport'];

/**
 * Calls `reload` whenever a conversation changes, and each time its channel is joined, for what was missed before.
 * Failures are silent: the chat's poll goes on. The answer disconnects.
 */
export function watchThread(threadId: string, reload: () => void): () => void {
  const closing = new AbortController();
  const { signal } = closing;
  const tell = () => signal.aborted || reload();
  let client: RealtimeClient | undefined;

  async function connect() {
    // The first messages are just being drawn.
    await wait(DRAWING_MS);
    const accessToken = tokenSource(signal);
    const [{ supabaseUrl, publishableKey }] = await Promise.all([
      request<RealtimeConfig>('/api/mobile/realtime-config', { signal }),
      accessToken(),
    ]);
    const address = `${supabaseUrl.replace(/^http/, 'ws')}/realtime/v1`;
    const options = { params: { apikey: publishableKey }, accessToken, transport: closable() };
    client = listeningUntil(signal, () => new RealtimeClient(address, options));
    // The join carries the token that the client holds at that moment.
    await client.setAuth();
    if (signal.aborted) return;
    const channel = client.channel(`dm:${threadId}`, { config: { private: true } });
    for (const event of THREAD_EVENTS) channel.on('broadcast', { event }, tell);
    channel.subscribe((status) => status === 'SUBSCRIBED' && tell());
  }

  connect().catch(() => {});
  return () => {
    closing.abort();
    client?.removeAllChannels().catch(() => {});
  };
}
