export const LOUNGE = '/api/mobile/geeks-lounge';

/** The server's words, with a 403, when the lounge's own login has ended. */
export const LOG_IN_FIRST = 'Log in to Riraz Udidev first.';

/** The score that a post must reach in its first day. */
export const PROOF = 5;

export type VoteValue = -1 | 0 | 1;

export interface LoungeVote {
  score: number;
  mine: VoteValue;
}

export interface LoungePost {
  id: string;
  /** Of a reply. */
  parentId?: string;
  username?: string;
  name: string;
  avatarUrl?: string;
  rank?: string;
  body: string;
  createdAt: string;
  /** While the post is unproven. */
  expiresAt?: string;
  stake?: number;
  vote?: LoungeVote;
  replyCount?: number;
  pinned?: boolean;
  canDelete?: boolean;
  mine?: boolean;
}

export interface LoungeViewer {
  /** "root" is the highest. */
  rank: string;
  canPin: boolean;
  canAuthor: boolean;
}

/** The main feed, or one post with its replies, newest first. */
export interface LoungeFeed {
  posts: LoungePost[];
  nextCursor?: string;
  viewer?: LoungeViewer;
}

export interface Leader {
  username?: string;
  rank: string;
  points: number;
}

export interface MemberCard extends Leader {
  next?: { name: string; at: number };
  posts: number;
  keys: number;
  /** The hidden commands that the member has found, and those that nobody had before. */
  finds: string[];
  firsts: string[];
  streak: number;
}

/** The answers to `?view=`. */
export interface LoungeViews {
  me: MemberCard;
  top: { leaders: Leader[] };
  key: { clue?: string };
  drop: { clue?: string; finders: number };
}

export interface HiddenCommandResult {
  output?: string;
  /** New to this member. */
  fresh?: boolean;
  first?: boolean;
}

export type LoungeAction =
  | { action: 'login'; username: string; password: string }
  | { action: 'publish'; body: string; parentId?: string; stake?: number }
  | { action: 'vote'; id: string; value: VoteValue }
  | { action: 'pin'; id: string; pinned: boolean }
  | { action: 'delete'; id: string }
  | { action: 'run'; command: string }
  | { action: 'key'; clue: string; answer: string }
  | { action: 'drop'; command: string; clue: string; response: string };

/** What the shell answers by itself, so that no hidden command can be called so. */
export const GUEST_WORDS = [
  'help',
  'ls',
  'cat',
  'clear',
  'login',
  'unlock',
  'exit',
  'sudo',
  'matrix',
] as const;
export const MEMBER_WORDS = [
  'feed',
  'whoami',
  'uptime',
  'top',
  'post',
  'reply',
  'open',
  '+1',
  '-1',
  'pin',
  'unpin',
] as const;

export interface LoungeFieldPrompt {
  action: 'key' | 'drop';
  fields: { key: string; label: string }[];
  values: Record<string, string>;
  step: number;
}
