import * as SecureStore from 'expo-secure-store';
import { SPARE_KEY } from '../storage/secureStore';

// The cookie jar cannot be read from here, so the mark is kept as it passes by in an answer.
const KEY = 'zemb.native.mark';
const KEYS = [undefined, SPARE_KEY];
let held: string | null | undefined;

/** Takes the server's session mark from the cookies that an answer sets. */
export function noteSessionMark(cookies: string | null): void {
  const mark = cookies?.match(/(?:^|[,;\s])zemb_mark=([^;,\s]*)/);
  if (!mark || mark[1] === held) return;
  held = mark[1] || null;
  if (!held) {
    for (const key of KEYS) SecureStore.deleteItemAsync(KEY, key).catch(() => {});
    return;
  }
  for (const key of KEYS) {
    try {
      SecureStore.setItem(KEY, held, key);
      return;
    } catch {
      // The system may refuse the first key for good. Without any the next start asks the server who is signed in.
    }
  }
}

/** Undefined where the system does not open it. */
function stored(key?: SecureStore.SecureStoreOptions): string | null | undefined {
  try {
    return SecureStore.getItem(KEY, key);
  } catch {
    return undefined;
  }
}

/** A text that names the cookie session held for the server, or null without one. */
export function sessionFingerprint(_origin: string): string | null {
  if (held === undefined) {
    const first = stored();
    // The key store may only be busy, as when the phone has just started: then the next call looks again.
    held = first ?? stored(SPARE_KEY) ?? first;
  }
  return held ?? null;
}
