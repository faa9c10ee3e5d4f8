/** The header in which the server finds a key. */
export const KEY_HEADER = 'X-Zemb-Key';

/**
 * Names what is being sent: the same through every try, another for every new thing. It holds lower-case letters,
 * digits and hyphens.
 */
export const sendingKey = (prefix: 'android-' | 'android-rezemb-' | 'android-share-' = 'android-'): string =>
  `${prefix}${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

/** The code of a refusal: an uploaded file that was named is not there, or no longer. */
export const NO_FILE = 'NO_FILE';

export const SENT = '/api/mobile/sent';

/** Whether something has come under a key, with the answer that it was given. */
export interface Arrival {
  hasArrived: boolean;
  answer?: unknown;
}

/** How a try to send a post is meant. */
export interface Try {
  /** The number of its writer's words: earlier ones that come late change nothing. */
  version?: number;
  /** Its composer stayed open over the last failure: these words take the place of what may have arrived. */
  replaces?: boolean;
  /** Nobody has tapped just now: whatever was done since to a post that had arrived stands. */
  byItself?: boolean;
}

export const TRY_HEADER = 'X-Zemb-Try';

/** The header reads like "2 replaces byItself". */
export const tryText = ({ version = 0, ...marks }: Try): string =>
  [Number(version), ...(['replaces', 'byItself'] as const).filter((mark) => marks[mark])].join(' ');

export const tryOf = (text: string): Try => ({
  version: Number.parseInt(text, 10) || 0,
  replaces: text.includes('replaces'),
  byItself: text.includes('byItself'),
});

/** What had come through of a post that its writer has given up. */
export interface GivenUp {
  postId?: string;
  isThread?: boolean;
}
