/** The header in which the server finds a key. */
export const KEY_HEADER = 'X-Zemb-Key';

/**
 * Names what is being sent: the same through every try, another for every new thing. It holds lower-case letters,
 * digits and hyphens.
 */
export const sendingKey = (prefix: 'android-' | 'android-rezemb-' | 'android-share-' = 'android-'): string =>
  `${prefix}${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

export const SENT = '/api/mobile/sent';

/** Whether something has come under a key, with the answer that it was given. */
export interface Arrival {
  hasArrived: boolean;
  answer?: unknown;
}
