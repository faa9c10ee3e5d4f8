import { getItem, setItem } from '../storage/secureStore';
import { randomUuid } from '../system/random';

const KEY = 'zemb.native.token';

/** A token of this browser's own, so that registering and removing it really reaches the server. */
export async function fcmToken(): Promise<string | null> {
  const held = await getItem(KEY);
  if (held) return held;
  const token = `browser-${randomUuid()}`;
  await setItem(KEY, token);
  return token;
}

export async function pushBatterySettings(): Promise<void> {
  throw new Error('A browser has no battery settings.');
}
