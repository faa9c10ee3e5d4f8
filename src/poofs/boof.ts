// What app and server say to each other about Poofs. In code and on the wire a Poof is a "boof".
import type { ReactionKind } from '@/design/icons/reactions';
import type { CaptureKind } from '@/media/protected/captureKinds';

export const BOOFS = '/api/mobile/boofs';
export const boofPath = (boofId: string) => `${BOOFS}/${encodeURIComponent(boofId)}`;

/** The address of the screen over which they are made. */
export const POOF_PLACE = '/';

export const BOOF_VIEW_SECONDS: readonly number[] = [3, 5, 7, 10, 15];
export const DEFAULT_BOOF_VIEW_SECONDS = 7;

/** How long a Poof shows, in milliseconds. */
export const viewTime = ({ viewSeconds }: { viewSeconds: number }): number =>
  1000 * (BOOF_VIEW_SECONDS.includes(viewSeconds) ? viewSeconds : DEFAULT_BOOF_VIEW_SECONDS);

export const BOOF_AUDIENCES = ['friends', 'inner_circle', 'lock', 'men_only', 'girls_only'] as const;
export type BoofAudience = (typeof BOOF_AUDIENCES)[number];

export const BOOF_REPORT_REASONS = [
  'spam',
  'harassment',
  'inappropriate',
  'misinformation',
  'other',
] as const;
export type BoofReportReason = (typeof BOOF_REPORT_REASONS)[number];

export const LONGEST_CAPTION = 200;
export const LONGEST_REPLY = 600;
export const MOST_RECIPIENTS = 150;
/** The JPEG of a Poof has fewer bytes than this. */
export const UPLOAD_LIMIT = 950_000;

/** The fields of a Poof's form, beside its photo. */
export interface BoofFields {
  audience: BoofAudience;
  caption?: string;
  /** Numbers are written out. */
  viewSeconds: string;
  audioTitle?: string;
  audioTrackId?: string;
  audioArtist?: string;
  audioArtwork?: string;
  width?: string;
  height?: string;
  /** A JSON list. */
  recipientIds?: string;
}

export interface SentBoofReply {
  threadViewerId: string;
  text: string;
}

/** What viewers do with a Poof, by the last word of its address. */
export interface BoofDeeds {
  begin: Record<string, never>;
  consume: Record<string, never>;
  /** The empty text takes a reaction back. */
  react: { reaction: ReactionKind | '' };
  capture: { kind: CaptureKind };
  report: { reason: BoofReportReason };
}

export interface BoofAudio {
  title: string;
  trackId: string | null;
  artist: string | null;
  artworkUrl: string | null;
  /** Names a sound that the music service does not have. */
  soundId?: string;
}

export interface Boof {
  id: string;
  viewSeconds: number;
  caption: string | null;
  audio: BoofAudio | null;
  placeName: string | null;
  placeCity: string | null;
  myReaction: ReactionKind | null;
  /** The three counts are told to the author only. */
  viewCount: number;
  replyCount: number;
  captureCount: number;
}

/** One author's photos that vanish after a look. */
export interface BoofGroup {
  userId: string;
  /** The viewer's own group. */
  isOwn: boolean;
  name: string;
  avatarUrl: string | null;
  totalCount: number;
  unseenCount: number;
  /** Another value whenever the group gets a newer photo. */
  latestAt: string;
  /** In viewing order. */
  boofs: readonly Boof[];
}

export interface TrayAnswer {
  canCreate: boolean;
  maxActivePerDay: number;
  authors: readonly BoofGroup[];
  activeReplyThreads: readonly unknown[];
}

interface Somebody {
  name: string;
  avatarUrl: string | null;
}

export interface BoofActivity {
  replyThreads: (Somebody & { threadViewerId: string; lastText: string })[];
  viewers: (Somebody & { userId: string })[];
  captures: { userId: string; name: string; kind: CaptureKind }[];
}

export interface BoofReply {
  id: string;
  senderId: string;
  text: string;
}

export interface BoofReplies {
  replies: BoofReply[];
  photoVanished: boolean;
}

/** The private thread of one viewer with the author. */
export interface BoofReplyTarget {
  boofId: string;
  threadViewerId: string;
  title?: string;
}
