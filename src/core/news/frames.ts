/** Who is signed in holds a line here; read without one, it answers what is new. */
export const NEWS_PATH = '/api/mobile/news';

/**
 * "inbox": notifications or messages have come, or were read. "seen": somebody has looked at the list of notifications.
 * "tables": tables that the reader could join have opened or closed, or the turn has passed at one of theirs. "talk":
 * somebody has spoken there. "posts": a post that the reader has seen was answered or changed.
 */
export type NewsKind = 'inbox' | 'seen' | 'tables' | 'talk' | 'posts';

export interface NewsFrame {
  kind: NewsKind;
}

/** What the reader looks at: the list of all that is new, a post that some of it may be about, or where answers lead. */
export interface SentSight {
  postId?: string;
  link?: string;
}

export interface NewsAnswer {
  /** The newest notification that the reader has neither read nor seen in the list. */
  newest: string | null;
}
