import * as SecureStore from 'expo-secure-store';

// The cookie jar cannot be read from here, so the mark is kept as it passes by in an answer.
const KEY = 'zemb.native.mark';
let held: string | null | undefined;

/** Takes the server's session mark from the cookies that an answer sets. */
export function noteSessionMark(cookies: string | null): void {
  const mark = cookies?.match(/(?:^|[,;\s])zemb_mark=([^;,\s]*)/);
  if (!mark || mark[1] === held) return;
  held = mark[1] || null;
  try {
    if (held) SecureStore.setItem(KEY, held);
    else void SecureStore.deleteItemAsync(KEY).catch(() => {});
  } catch {
    // Without the stored mark the next start asks the server who is signed in.
  }
}

/** A text that names the cookie session held for the server, or null without one. */
export function sessionFingerprint(_origin: string): string | null {
  if (held === undefined) {
    try {
      held = SecureStore.getItem(KEY);
    } catch {
      // A mark that cannot be opened is none: the server tells who is signed in.
      held = null;
    }
  }
  return held;
}
