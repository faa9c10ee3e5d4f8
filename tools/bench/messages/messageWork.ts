// The engine's heavy work, for a bare script engine.
import '../webBasics';
import { toByteArray } from 'base64-js';
import { stretchPin } from '@/messages/engine/backup';
import { readContent, writeContent } from '@/messages/engine/content';
import { newMessageId, openEnvelope, readEnvelope, sealEnvelope } from '@/messages/engine/envelope';
import { newSecret, pairKey, publicKeyOf } from '@/messages/engine/keys';
import { openInSlices, sealInSlices } from '@/messages/engine/slices';
import { blobBytes } from '@/platform/storage/dataUrl';

export interface MessageTimes {
  /** Agreeing on a key with one sender, which is done once while the app runs. */
  agreeing: number;
  opening: number;
  stretching: number;
  longestSlice: number;
  /** Of a chat's photo, without its digest, which the system makes. */
  sealing: number;
  sealingSlice: number;
  /** Of the same photo, from the server's answer on. */
  receiving: number;
  receivingSlice: number;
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

/** A file as the phone hands it to the script: its reader gives a text, which React Native's own code then decodes. */
class Received {
  constructor(readonly size: number) {}
  slice = (from: number, to: number) => new Received(to - from);
}

class PhoneReader {
  result?: unknown;
  onload?: () => void;

  readAsArrayBuffer({ size }: Received) {
    const padding = (3 - (size % 3)) % 3;
    const text = 'A'.repeat(((size + padding) / 3) * 4 - padding) + '='.repeat(padding);
    setTimeout(() => {
      this.result = toByteArray(text).buffer;
      this.onload?.();
    }, 0);
  }
}
Object.assign(globalThis, { FileReader: PhoneReader });

async function measure() {
  const opening = openingTimes();
  const stretching = await whileBeating(() => stretchPin('2468'));
  const key = newSecret();
  const sealing = await whileBeating(() => sealInSlices(key, new Uint8Array(PHOTO)));
  const sealed = await sealInSlices(key, new Uint8Array(PHOTO));
  const receiving = await whileBeating(async () => {
    await blobBytes(new Received(sealed.length) as unknown as Blob);
    await openInSlices(key, sealed);
  });
  return {
    ...opening,
    stretching: stretching.all,
    longestSlice: stretching.longestSlice,
    sealing: sealing.all,
    sealingSlice: sealing.longestSlice,
    receiving: receiving.all,
    receivingSlice: receiving.longestSlice,
  } satisfies MessageTimes;
}

measure().then((times) => console.log(JSON.stringify(times)));
