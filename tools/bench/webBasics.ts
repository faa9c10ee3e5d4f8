// What the phone's script engine has built in and the bare one lacks. Written in script, these are slower than there.

const DIGITS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

/** Regroups a stream of bits, from `from` to `to` at a time. */
function regroup(values: number[], from: number, to: number): number[] {
  const groups: number[] = [];
  let held = 0;
  let bits = 0;
  for (let index = 0; index < values.length; index++) {
    held = (held << from) | values[index];
    for (bits += from; bits >= to; bits -= to) groups.push((held >> (bits - to)) & ((1 << to) - 1));
  }
  if (bits > 0 && to < from) groups.push((held << (to - bits)) & ((1 << to) - 1));
  return groups;
}

const codesOf = (text: string) => text.split('').map((letter) => letter.charCodeAt(0));
const textOf = (codes: ArrayLike<number>) => String.fromCharCode.apply(null, codes as number[]);

Object.assign(globalThis, {
  btoa: (binary: string) =>
    regroup(codesOf(binary), 8, 6)
      .map((digit) => DIGITS[digit])
      .join(''),
  atob: (text: string) =>
    textOf(
      regroup(
        text.split('').map((digit) => DIGITS.indexOf(digit)),
        6,
        8,
      ),
    ),
  TextEncoder: class {
    encode = (text: string) => new Uint8Array(codesOf(unescape(encodeURIComponent(text))));
  },
  TextDecoder: class {
    decode = (bytes: Uint8Array) => decodeURIComponent(escape(textOf(bytes)));
  },
  // Good enough for keys that are only timed.
  crypto: {
    getRandomValues: (bytes: Uint8Array) =>
      Object.assign(
        bytes,
        bytes.map(() => Math.random() * 256),
      ),
  },
});
