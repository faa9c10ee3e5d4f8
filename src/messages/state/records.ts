// What the server answers about conversations, and what it takes.

/** Marks a message that the engine encrypted; every other one is the server's own, and plain. */
export const ENCRYPTED = 'matrix_v1';

export const MAX_EDITS = 5;
export const EDIT_WINDOW_MS = 900_000;

export interface ThreadMessage {
  id: string;
  senderId: string;
  senderName: string;
  /** The server cannot see the kind of an encrypted message, and calls each "text". */
  kind: string;
  /** The ciphertext of an encrypted message. */
  body: string;
  /** Unique within a conversation, and in the order of arrival. */
  createdAt: string;
  editedAt?: string;
  editCount?: number;
  isUnsent?: boolean;
  encryption: string;
}

/** Names the page that an open chat has already, by its mark. It asks every few seconds, and mostly nothing is new. */
export const KNOWN_HEADER = 'x-zemb-known';

export interface Unchanged {
  unchanged: true;
}

export interface ChatThread {
  mark?: string;
  thread: {
    viewerId: string;
    /** In a group, the name lists the other members. */
    otherUser: { name: string; username?: string; location?: string };
    groupName?: string;
    isGroup: boolean;
    canSend: boolean;
    blocked: boolean;
    isRequest: boolean;
    historyClearedAt: string | null;
    hasMoreMessages: boolean;
    pinnedMessage: ThreadMessage | null;
    /** Counts the edits, unsent messages and deleted accounts, of which the newest page shows its own. */
    changes?: number;
    /** In a group, the time up to which everybody else has read. */
    otherLastReadAt?: string;
    messages: ThreadMessage[];
  };
  voiceLimitSeconds?: number;
}

/** The messages edited or unsent since a count of changes, on whichever page they lie. */
export interface ChangedMessages {
  messages: ThreadMessage[];
  /** Everybody whose messages are still there. */
  memberIds: string[];
}

export interface ThreadSummary {
  id: string;
  /** The other person's name, or the group's. */
  otherName: string;
  otherAvatarUrl?: string;
  otherUsername?: string;
  otherUserId?: string;
  isGroup: boolean;
  isRequest: boolean;
  /** Nobody can write to the other. */
  blocked?: boolean;
  pinned?: boolean;
  unreadCount: number;
  lastMessageAt: string;
  lastMessageId?: string;
  /** Empty for an encrypted message. */
  lastMessage: string;
  lastMessageKind: string;
  lastMessageCiphertext?: string;
  lastFromMe: boolean;
  /** As in the thread. */
  changes?: number;
  historyClearedAt?: string;
}

export interface MessageRecipient {
  id: string;
  name: string;
  username?: string;
  avatarUrl?: string;
}

export interface ConversationList {
  viewerId: string;
  canSend: boolean;
  threads: ThreadSummary[];
  recipients: MessageRecipient[];
}

export const REPORT_REASONS = ['spam', 'harassment', 'inappropriate', 'impersonation', 'other'] as const;
export const FOLLOW_UPS = ['none', 'block', 'unfriend'] as const;
export type ReportReason = (typeof REPORT_REASONS)[number];
export type FollowUp = (typeof FOLLOW_UPS)[number];

export interface SentGroup {
  userIds: string[];
}

export type ThreadAction =
  | { action: 'pin_message'; messageId: string | null }
  | { action: 'pin'; pinned: boolean }
  | { action: 'report'; reason: ReportReason; followUp: FollowUp }
  | { action: 'report_group'; reason: ReportReason }
  | { action: 'rename_group'; name: string }
  | { action: 'unsend'; messageId: string }
  | { action: 'accept_request' | 'block' | 'hide' | 'screenshot' };

/** A post as it travels in a message, signed by the server. */
export interface PostCardData {
  postId: string;
  authorId: string;
  name: string;
  username: string;
  text: string;
  createdAt: string;
  sig: string;
}

export interface RealtimeConfig {
  supabaseUrl: string;
  publishableKey: string;
}

export const THREAD_EVENTS = ['message.new', 'message.changed'] as const;
export type ThreadEvent = (typeof THREAD_EVENTS)[number];
/** How often an open conversation is read anew, since an event can be missed. */
export const THREAD_POLL_MS = 5000;
