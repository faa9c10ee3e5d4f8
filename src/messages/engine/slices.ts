// The cipher of `onceWith` for photos and recordings: the same bytes, but the screen is drawn in between. A phone's
// script engine would else hold it up for half a second.
import { poly1305 } from '@noble/ciphers/_poly1305.js';
import { xchacha20 } from '@noble/ciphers/chacha.js';
import { equalBytes } from '@noble/ciphers/utils.js';
import { steadyNow } from '@/core/time/steadyNow';
import { wait } from '@/core/time/wait';
import { NO_NONCE } from './keys';

/** What the cipher counts in. */
const BLOCK = 64;
const STEP = 128 * BLOCK;
const LONGEST_MS = 8;
const TAG = 16;

async function inSlices(length: number, work: (from: number, to: number) => void): Promise<void> {
  let began = steadyNow();
  for (let from = 0; from < length; from += STEP) {
    if (steadyNow() - began > LONGEST_MS) {
      await wait(0);
      began = steadyNow();
    }
    work(from, Math.min(length, from + STEP));
  }
}

let drawnAt = 0;

async function letDraw(): Promise<void> {
  if (steadyNow() - drawnAt <= LONGEST_MS) return;
  await wait(0);
  drawnAt = steadyNow();
}

let last: Promise<unknown> = Promise.resolve();

/** Runs short works one after another, and lets the screen be drawn before the next once they have taken a while. */
export function inPieces<Answer>(work: () => Answer): Promise<Answer> {
  const done = last.then(work);
  last = done.then(letDraw, letDraw);
  return done;
}

async function crypt(key: Uint8Array, source: Uint8Array, target: Uint8Array): Promise<void> {
  await inSlices(source.length, (from, to) => {
    // The block before the first makes the tag's key.
    xchacha20(key, NO_NONCE, source.subarray(from, to), target.subarray(from, to), 1 + from / BLOCK);
  });
}

async function tagOf(key: Uint8Array, sealed: Uint8Array): Promise<Uint8Array> {
  const tag = poly1305.create(xchacha20(key, NO_NONCE, new Uint8Array(32)));
  await inSlices(sealed.length, (from, to) => tag.update(sealed.subarray(from, to)));
  const lengths = new DataView(new ArrayBuffer(16));
  lengths.setUint32(8, sealed.length, true);
  tag.update(new Uint8Array((16 - (sealed.length % 16)) % 16));
  return tag.update(new Uint8Array(lengths.buffer)).digest();
}

export async function sealInSlices(key: Uint8Array, content: Uint8Array): Promise<Uint8Array> {
  const sealed = new Uint8Array(content.length + TAG);
  const body = sealed.subarray(0, content.length);
  await crypt(key, content, body);
  sealed.set(await tagOf(key, body), content.length);
  return sealed;
}

export async function openInSlices(key: Uint8Array, sealed: Uint8Array): Promise<Uint8Array> {
  const body = sealed.subarray(0, -TAG);
  if (sealed.length < TAG || !equalBytes(await tagOf(key, body), sealed.subarray(-TAG))) {
    throw new Error('The content is damaged, or sealed with another key.');
  }
  const content = new Uint8Array(body.length);
  await crypt(key, body, content);
  return content;
}
