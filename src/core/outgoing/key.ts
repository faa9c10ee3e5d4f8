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

/** Names an earlier sending. */
export interface SentKey {
  key: string;
}

export const SENT = '/api/mobile/sent';

/** Whether something has come under a key, with the answer that it was given. */
export interface Arrival {
  hasArrived: boolean;
  answer?: unknown;
  /** The number of the newest try that has come, where its sender counts them. */
  tried?: number;
}

/**
 * The header with a number that grows with every try: one that was stuck on its way must not undo a later one. That of a
 * post says more, see `PostTry`.
 */
export const TRY_HEADER = 'X-Zemb-Try';

/** The code for a post that `asks`, where an earlier try had come through. */
export const OUT_ALREADY = 'OUT_ALREADY';

/**
 * The header that names a choice: "12 KEY audience" is the twelfth that the running app called KEY has made, and is about
 * the audience. One that was stuck on its way does not undo a later one about the same.
 */
export const CHOICE_HEADER = 'X-Zemb-Choice';

/** What had come through of a post that its writer has given up. */
export interface GivenUp {
  postId?: string;
  isThread?: boolean;
  /** What it says: its writer may since have put other words into the draft that they threw away. */
  words?: string;
}
