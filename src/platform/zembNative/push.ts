/** The embedded channel: a connection to the push server that outlives the app's screens. */

import { createQueue } from '../queue';
import { hold, isHeld } from '../storage/holds';
import { onItemChangedElsewhere } from '../storage/otherTabs';
import { deleteItem, setItem } from '../storage/secureStore';
import { storedRecord } from '../storage/storedRecord';
import { dismissNotifications, isInShade, showNotification } from '../system/notifications';
import { randomUuid } from '../system/random';
import { stayRunning, stopRunning, whenRoused } from '../system/staying';
import { type Json, json } from './answers';
import { CHANNEL_PATH, type PushMessage } from './pushFrames';
import { openPushLine } from './pushLine';

const KEY = 'zemb.native.channel';
const SHOWN_KEY = 'zemb.native.channel.shown';
const REMEMBERED = 40;
/** Of each id. So all fit into one entry of the secure store, each of which takes a phone a tenth of a second. */
const TELLING = 9;

/** A subscription names a key so that a foreign push server cannot read along. Ours is the app's own server. */
const NO_KEY = 'none';

/** What the app is told of the channel; the last three are there once it is ready. */
export interface PushState {
  owner?: string;
  installation?: string;
  status: 'stopped' | Channel['status'];
  mode: 'embedded';
  endpoint?: string;
  p256dh?: string;
  auth?: string;
}

interface Channel {
  owner: string;
  origin: string;
  installation: string;
  /** Proves to the server whose socket it is. */
  auth: string;
  /** "ready" once the server has been reached, and from then on also between connections. */
  status: 'connecting' | 'ready' | 'unregistered';
  /** The app is yet to register it. Until then the server would turn it away for good. */
  isNew?: boolean;
}

let line: (ReturnType<typeof openPushLine> & { installation: string }) | undefined;
const inTurn = createQueue();

/** Runs on the stored channel, one work at a time: a late status must not bring a stopped channel back. */
function withChannel<Answer>(work: (held: Channel | null) => Promise<Answer>): Promise<Answer> {
  return inTurn(async () => work(await storedRecord<Channel>(KEY)));
}

const keep = (channel: Channel) => setItem(KEY, JSON.stringify(channel));

/** Held while the reader has before them what the notifications of a slot lead to, in whichever tab. */
const inSight = (slot: string) => `zemb-in-sight-${slot}`;

/** Until the answer is called nothing rings for a slot, nor for one that begins with it and "?"; what has rung goes. */
export function pushHush(slot: string): () => void {
  const looking = hold(inSight(slot), 'shared');
  looking.then(() => dismissNotifications(slot)).catch(() => {});
  return () => void looking.then((end) => end?.());
}

/** An acknowledgement can be lost with its connection, and the server then sends the message again. */
async function showOnce(message: PushMessage) {
  const shown = (await storedRecord<string[]>(SHOWN_KEY)) ?? [];
  const id = message.id.slice(0, TELLING);
  // Where the latest reaction was taken back, an earlier one comes again, to speak for those that remain.
  if (shown.includes(id) && !(message.quiet && (await isInShade(message.slot)))) return;
  const isSeen = async () =>
    (await isHeld(inSight(message.slot))) || (await isHeld(inSight(message.slot.split('?')[0])));
  if (!(await isSeen())) {
    await showNotification(message);
    // Its reader may have come there in this very moment.
    if (await isSeen()) await dismissNotifications(message.slot);
  }
  await setItem(SHOWN_KEY, JSON.stringify([...shown, id].slice(-REMEMBERED)));
}

function lineOf({ origin, installation }: Channel) {
  if (line?.installation === installation) return line;
  const whileHeld = (work: (held: Channel) => Promise<void>) =>
    withChannel(async (held) => (held?.installation === installation ? work(held) : undefined));
  line?.end();
  line = {
    installation,
    ...openPushLine(origin, {
      onOpen: () => void whileHeld((held) => keep({ ...held, status: 'ready' })).catch(() => {}),
      // The timer that brings it back stands still while the app is closed.
      onLost: () => void stayRunning().catch(() => {}),
      onMessage: (message) => {
        // What arrives wakes a phone for a moment only, which could fall asleep again before anything shows.
        stayRunning().catch(() => {});
        return whileHeld(() => showOnce(message));
      },
      onGone: (slot) => whileHeld(() => dismissNotifications(slot)),
      onUnregistered: () =>
        void whileHeld(async (held) => {
          await keep({ ...held, status: 'unregistered' });
          await letGo();
        }).catch(() => {}),
    }),
  };
  return line;
}

async function hangUp() {
  line?.end();
  line = undefined;
  await stopRunning();
}

const letGo = () => Promise.allSettled([hangUp(), dismissNotifications()]);

// Its user has signed out in another tab, or turned notifications off there.
onItemChangedElsewhere(KEY, () => {
  withChannel(async (held) => {
    if (held?.installation !== line?.installation) await letGo();
  }).catch(() => {});
});

const deliver = (held: Channel) => lineOf(held).listen(held.installation, held.auth);

// There may be no screen, from where `pushResume` would be called.
whenRoused(async (mayHaveSlept) => {
  await withChannel(async (held) => {
    if (held?.isNew) lineOf(held);
    else if (held?.status === 'ready' && (mayHaveSlept || !line)) deliver(held);
    else if (!held || held.status === 'unregistered') await stopRunning();
  });
  await line?.up();
});

export const pushStart = (owner: string, _apiOrigin: string, origin: string): Promise<void> =>
  withChannel(async (held) => {
    const isUsable = held?.owner === owner && held.origin === origin && held.status !== 'unregistered';
    const channel: Channel = isUsable
      ? held
      : { owner, origin, installation: randomUuid(), auth: randomUuid(), status: 'connecting', isNew: true };
    await stayRunning();
    await keep(channel);
    lineOf(channel);
  });

export const pushState = () =>
  withChannel(async (held): Promise<Json<PushState>> => {
    if (!held) return json({ status: 'stopped', mode: 'embedded' });
    const { owner, origin, installation, auth, status } = held;
    const subscription = status === 'ready' && { endpoint: origin + CHANNEL_PATH, p256dh: NO_KEY, auth };
    return json({ owner, installation, status, mode: 'embedded', ...subscription });
  });

/** Has a registered channel deliver; after a start of the app this is also what connects it. */
export const pushResume = (owner: string): Promise<void> =>
  withChannel(async (held) => {
    if (held?.owner !== owner || held.status !== 'ready') return;
    if (held.isNew) await keep({ ...held, isNew: false });
    deliver(held);
    await stayRunning();
  });

export const pushStop = (owner: string): Promise<string | null> =>
  withChannel(async (held) => {
    if (held?.owner !== owner) return null;
    await deleteItem(KEY);
    await Promise.allSettled([letGo(), deleteItem(SHOWN_KEY)]);
    return held.installation;
  });
