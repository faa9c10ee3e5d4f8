// The engine's heavy work, for a bare script engine.
import './webBasics';
import { stretchPin } from '@/messages/engine/backup';
import { readContent, writeContent } from '@/messages/engine/content';
import { newMessageId, openEnvelope, readEnvelope, sealEnvelope } from '@/messages/engine/envelope';
import { newSecret, pairKey, publicKeyOf } from '@/messages/engine/keys';
import { sealInSlices } from '@/messages/engine/slices';

export interface MessageTimes {
  /** Agreeing on a key with one sender, which is done once while the app runs. */
  agreeing: number;
  opening: number;
  stretching: number;
  longestSlice: number;
  /** Of a chat's photo, without its digest, which the system makes. */
  sealing: number;
  sealingSlice: number;
}

function timed(work: () => unknown): number {
  const times = Array.from({ length: 5 }, () => {
    const started = performance.now();
    work();
    return performance.now() - started;
  });
  return times.sort((one, other) => one - other)[2];
}

function openingTimes() {
  const [seed, theirKey] = [newSecret(), publicKeyOf(newSecret())];
  const key = pairKey(seed, theirKey);
  const readers = ['reader', 'sender'].map((userId) => ({ userId, epoch: 0, pairKey: key }));
  const page = Array.from({ length: 50 }, (_, index) =>
    sealEnvelope(
      { id: newMessageId(), threadId: 'thread', senderId: 'sender', senderEpoch: 0 },
      writeContent({
        kind: 'text',
        body: `Message ${index}, about as long as people write. وصلت، أنتظرك عند الباب`,
      }),
      readers,
    ),
  );
  const open = (ciphertext: string) => {
    const envelope = readEnvelope(ciphertext, 'thread');
    return readContent(openEnvelope(envelope, envelope.keys[0].key, key));
  };
  return { agreeing: timed(() => pairKey(seed, theirKey)), opening: timed(() => page.map(open)) };
}

/** A timer that sets itself again tells for how long nothing else could run. */
async function whileBeating(work: () => Promise<unknown>) {
  const started = performance.now();
  let last = started;
  let longestSlice = 0;
  // The bare engine cannot clear a timer.
  let running = true;
  function beat() {
    longestSlice = Math.max(longestSlice, performance.now() - last);
    last = performance.now();
    if (running) setTimeout(beat, 0);
  }
  beat();
  await work().finally(() => {
    running = false;
  });
  beat();
  return { all: performance.now() - started, longestSlice };
}

const PHOTO = 500_000;

async function measure() {
  const opening = openingTimes();
  const stretching = await whileBeating(() => stretchPin('2468'));
  const sealing = await whileBeating(() => sealInSlices(newSecret(), new Uint8Array(PHOTO)));
  return {
    ...opening,
    stretching: stretching.all,
    longestSlice: stretching.longestSlice,
    sealing: sealing.all,
    sealingSlice: sealing.longestSlice,
  } satisfies MessageTimes;
}

measure().then((times) => console.log(JSON.stringify(times)));
