import { CLIENT_ID } from '@/core/api';
import { ORIGIN } from '@/core/mediaUrls';
import { within } from '@/core/time/within';
import { send } from '@/platform/network/http';
import { files } from '@/platform/storage/files';
import { unasked } from '@/platform/system/laterScripts';
import { applyPublication, clientVersion, publication } from './store';

const QUIET_MS = 30_000;
const DEADLINE_MS = 12_000;

const cacheFile = () => `${files.documents}zemb-design-publication-v1.json`;

let inFlight: Promise<void> | undefined;
let checkedAt = 0;
let heldTag: string | null = null;

/** The whole catalogue is fetched only to judge a publication that replaces some of its texts. */
async function keyCheckFor(text: string) {
  return text.includes('"app.t.')
    ? (await unasked(() => import('@/design/catalog'))).isCatalogKey
    : undefined;
}

async function fetchPublication(signal: AbortSignal): Promise<void> {
  const headers: Record<string, string> = {
    Accept: 'application/json',
    Origin: ORIGIN,
    'X-Zemb-Client': CLIENT_ID,
  };
  if (heldTag) headers['If-None-Match'] = heldTag;
  const query = `surface=android&clientVersion=${encodeURIComponent(clientVersion)}`;
  const answer = await send(`${ORIGIN}/api/client-config?${query}`, { headers, signal });
  if (answer.status === 304) {
    checkedAt = Date.now();
    return;
  }
  if (!answer.ok) return;
  const text = await answer.text();
  if (!applyPublication(JSON.parse(text), await keyCheckFor(text))) return;
  checkedAt = Date.now();
  heldTag = answer.headers.get('etag');
  await files.write(cacheFile(), JSON.stringify({ config: publication(), etag: heldTag }));
}

async function refresh(): Promise<void> {
  try {
    await within(DEADLINE_MS, fetchPublication);
  } catch {
    // The publication in force stays, and the next call asks again.
  } finally {
    inFlight = undefined;
  }
}

/** Asks the server for a newer publication; never fails. Unless forced, it asks again after half a minute. */
export function refreshDesign(force = false): Promise<void> {
  if (inFlight) return inFlight;
  // A clock that was ahead may have been set right since.
  if (!force && Math.abs(Date.now() - checkedAt) < QUIET_MS) return Promise.resolve();
  inFlight = refresh();
  return inFlight;
}

async function restore(): Promise<void> {
  try {
    if (!files.exists(cacheFile())) return;
    const text = await files.readText(cacheFile());
    const { config, etag } = JSON.parse(text);
    const isCatalogKey = await keyCheckFor(text);
    if (applyPublication(config, isCatalogKey)) heldTag = typeof etag === 'string' ? etag : null;
  } catch {
    // Without a readable copy the built-in publication stands until the server answers.
  }
}

let restored: Promise<void> | undefined;

/** Starts from the publication that an earlier run was given. What is drawn before it is there is drawn twice. */
export function restoreDesign(): Promise<void> {
  restored ??= restore();
  return restored;
}
