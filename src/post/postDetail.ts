/** What the post screen reads and sends. The server imports these same types. */
import type { SentCapture } from '@/media/protected/captureKinds';
import type { PostCardData } from '@/messages/state/records';
import type { Comment, Post, PostAudience } from '@/timeline/post';

/** A comment as its post's own screen has it. */
export interface PostComment extends Comment {
  id: string;
  createdAt: string;
  userId?: string | null;
  displayName?: string | null;
  /** Stands in for a missing `avatarUrl`. */
  image?: string | null;
  editedAt?: string | null;
  originLabel?: string | null;
  stickerPackId?: string | null;
  isHidden?: boolean;
  canHide?: boolean;
  isDeleted?: boolean;
  likeCount?: number;
  likedByViewer?: boolean;
}

export type VoteValue = -1 | 0 | 1;

export interface Vote {
  score: number;
  mine: VoteValue;
}

export const NO_VOTES: Vote = { score: 0, mine: 0 };

export interface PostDetail {
  post: Post;
  viewerId: string;
  viewerIsAdmin?: boolean;
  viewerIsTeam?: boolean;
  /** The whole chain in order, this post among them. Absent where the post cannot be part of one. */
  thread?: Post[];
  comments: PostComment[];
  /** Only where voting is on. A comment without votes has no entry. */
  votes?: { post: Vote; comments: Record<string, Vote> };
  /** Whether comments can be answered. */
  threadsUnlocked?: boolean;
}

export interface PollVoter {
  userId: string;
  name: string;
  username?: string | null;
  avatarUrl?: string | null;
}

export interface PostSocial {
  poll?: { options: { text: string; count: number; voters?: PollVoter[] }[]; myVote?: number | null };
}

export interface RezembState {
  card?: PostCardData;
  /** The viewer's own re-post of it. */
  rezembId?: string | null;
  /** Whether it may be sent into a conversation. */
  canShare?: boolean;
}

export const REPORT_REASONS = ['spam', 'harassment', 'inappropriate', 'misinformation', 'other'] as const;
export type ReportReason = (typeof REPORT_REASONS)[number];

export type PostPatch =
  | { audience: PostAudience }
  | { commentsDisabled: boolean }
  | { hidden: boolean }
  | { profilePinned: boolean }
  | { timelinePinned: boolean }
  | { timelinePinHidden: true }
  | { body: string };

export type PostSocialAction =
  | { action: 'vote'; optionIndex: number }
  | { action: 'mute' }
  | SentCapture
  | { action: 'report'; reason: ReportReason };

export interface SentVote {
  value: VoteValue;
  /** None is for the post itself. */
  commentId?: string;
}

/** A new comment without a photo. */
export interface WrittenComment {
  body: string;
  parentCommentId?: string;
  /** The same through every try. */
  requestId: string;
  gifUrl?: string;
  sticker?: { kind: string; id: string };
}

export type CommentAction =
  | { action: 'edit'; body: string }
  /** Without a value it becomes the other one, which after a lost answer would be the wrong one. */
  | { action: 'like' | 'hide'; value?: boolean }
  | { action?: undefined; reason: ReportReason };

/** How long after writing it a comment can be changed, in milliseconds. */
export const COMMENT_EDIT_WINDOW = 900_000;

export const DELETION_NOTE = 'It will disappear from Zemb. Its content will be kept in the deletion record.';

export interface PlacePhoto {
  id: string;
  url: string;
  postId?: string;
  isAnonymous: boolean;
  authorName?: string;
  username?: string;
  placeName?: string;
  dateLabel?: string;
}

export interface PlaceReview {
  postId: string;
  authorName: string;
  avatarUrl?: string | null;
  body: string;
}

export interface PlaceDetail {
  place: { name: string; address?: string; googleMapsUrl?: string };
  viewerVisited: boolean;
  visitCount: number;
  regular?: { name: string; visitCount: number };
  friendsVisited: { name: string }[];
  photos: PlacePhoto[];
  reviews: PlaceReview[];
}
