import { deleteItem, getItem, setItem } from '../storage/secureStore';

// Stands in for a background connection to a push server: it starts, becomes ready and stops as one does,
// with addresses that the server can register and remove. Nothing is delivered through it.
const KEY = 'zemb.native.push';
const CONNECTING_TIME = 400;

interface Channel {
  owner: string;
  installation: string;
  endpoint: string;
  startedAt: number;
}

const read = async (): Promise<Channel | null> => JSON.parse((await getItem(KEY)) ?? 'null');

export async function pushStart(owner: string, _apiOrigin: string, pushOrigin: string): Promise<void> {
  const held = await read();
  if (held?.owner === owner) return;
  const installation = `zemb-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
  const endpoint = `${pushOrigin}/channel/${installation}`;
  await setItem(KEY, JSON.stringify({ owner, installation, endpoint, startedAt: Date.now() }));
}

export async function pushState(): Promise<string> {
  const held = await read();
  if (!held) return JSON.stringify({ status: 'stopped', mode: 'embedded' });
  const { owner, installation, endpoint, startedAt } = held;
  const ready = Date.now() - startedAt >= CONNECTING_TIME;
  return JSON.stringify({
    owner,
    installation,
    mode: 'embedded',
    status: ready ? 'ready' : 'connecting',
    ...(ready ? { endpoint, p256dh: 'BEmbeddedChannelKey', auth: 'EmbeddedChannelAuth' } : {}),
  });
}

export async function pushResume(_owner: string): Promise<void> {}

export async function pushStop(owner: string): Promise<string | null> {
  const held = await read();
  if (held?.owner !== owner) return null;
  await deleteItem(KEY);
  return held.installation;
}
