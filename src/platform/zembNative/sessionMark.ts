import * as SecureStore from 'expo-secure-store';
import { SPARE_KEY } from '../storage/secureStore';

// The cookie jar cannot be read from here, so the mark is kept as it passes by in an answer.
const KEY = 'zemb.native.mark';
let held: string | null | undefined;

/** The system may refuse the first key for good. */
function underEither<Answer>(work: (key?: SecureStore.SecureStoreOptions) => Answer): Answer {
  try {
    return work();
  } catch {
    return work(SPARE_KEY);
  }
}

/** Takes the server's session mark from the cookies that an answer sets. */
export function noteSessionMark(cookies: string | null): void {
  const mark = cookies?.match(/(?:^|[,;\s])zemb_mark=([^;,\s]*)/);
  if (!mark || mark[1] === held) return;
  held = mark[1] || null;
  try {
    if (held) underEither((key) => SecureStore.setItem(KEY, mark[1], key));
    else for (const key of [undefined, SPARE_KEY]) SecureStore.deleteItemAsync(KEY, key).catch(() => {});
  } catch {
    // Without the stored mark the next start asks the server who is signed in.
  }
}

/** A text that names the cookie session held for the server, or null without one. */
export function sessionFingerprint(_origin: string): string | null {
  if (held === undefined) {
    try {
      held = underEither((key) => SecureStore.getItem(KEY, key)) ?? SecureStore.getItem(KEY, SPARE_KEY);
    } catch {
      // A mark that cannot be opened is none: the server tells who is signed in.
      held = null;
    }
  }
  return held;
}
