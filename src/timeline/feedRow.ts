import { dotted } from '@/core/dotted';
import type { BoofGroup } from '@/poofs/boof';
import type {
  BookStatus,
  Post,
  PostAudience,
  PostKind,
  ReactionFace,
  ReactionKind,
  RezembCard,
  TargetType,
} from './post';

export type RowShape = 'sleep' | 'moment' | 'system' | 'photo' | 'thought';
export type AuthorRing = 'team' | 'investor' | 'silver' | 'gold' | 'partner';

/** A comment as a row shows it. */
export interface RowComment {
  author: string;
  authorHandle?: string;
  isTeamReply: boolean;
  body: string;
  avatar?: string;
  createdAt: number | null;
  place: string;
  /** Age and place. */
  meta: string;
  rightToLeft: boolean;
  /** The sticker. */
  art?: string;
  isReply: boolean;
  indent: 0 | 1 | 2;
  replyToName?: string;
  /** Private path of the server, to be fetched with the session. */
  photo?: string;
}

/** One post, ready to be drawn. */
export interface FeedRow {
  id: string;
  shape: RowShape;
  kind: PostKind;
  friendName?: string;
  friendHandle?: string;
  authorName: string;
  authorHandle?: string;
  authorId?: string;
  avatar?: string;
  body: string;
  bodyRightToLeft: boolean;
  /** Epoch milliseconds. */
  createdAt: number | null;
  age: string;
  originLabel?: string;
  seenCount: number;
  commentsDisabled: boolean;
  chainCount: number;
  hidden: boolean;
  /** On the author's profile. */
  pinned: boolean;
  audienceCount: number;
  publicSeenCount: number | null;
  photos: string[];
  video?: { uri: string; durationMs?: number };
  artwork?: string;
  targetType?: TargetType;
  targetTitle?: string;
  bookStatus?: BookStatus;
  targetSubtitle?: string;
  releaseYear?: string;
  season?: number;
  episode?: number;
  rating?: number;
  location?: string;
  voice?: string;
  voiceSeconds?: number;
  isCheckin: boolean;
  isSpoiler?: boolean;
  audience?: PostAudience;
  reactionCount: number;
  /** How many of them are the sheep or chickens of a sleep post. */
  flockCount: number;
  viewerReaction?: ReactionKind;
  sheepClosed: boolean;
  /** Its author has died. */
  mourned: boolean;
  isNap: boolean;
  isNapOverrun: boolean;
  sheepBlack: boolean[];
  viewerSheepBlack: boolean;
  chickens: boolean;
  timelinePinned: boolean;
  isBroadcast: boolean;
  rezemb: RezembCard | null;
  rezembOf: string | null;
  isRezemb: boolean;
  isLocation: boolean;
  /** False also when the server said nothing, unlike in the post itself. */
  authorAllowsRezemb: boolean;
  bubble?: Post['authorBubble'];
  title?: { kind: 'movie' | 'show'; id: string };
  playSessionActive: boolean;
  playSessionMinutes?: number;
  commentCount: number;
  latestComment?: RowComment;
  comments: RowComment[];
  reactors: { name: string; avatar?: string; reaction: ReactionKind; handle?: string; isOwn?: boolean }[];
  tagged: { id: string; name: string; handle?: string; avatar?: string }[];
  feeling?: ReactionFace;
  weather?: string;
  ring?: AuthorRing;
}

/** A rectangle in window coordinates. */
export interface WindowRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** What a row asks of the screen that shows it; rows navigate and send nothing themselves. */
export interface RowActions {
  viewerId: string | null;
  openPost(postId: string): void;
  openProfile(handleOrId: string): void;
  /** Absent where no viewer is at hand; a tap on the author then opens the profile. */
  openBoofGroup?(group: BoofGroup): void;
  react(postId: string, reaction: ReactionKind): void;
  /** `pill` is where the tapped reaction pill lies. */
  openPicker(row: FeedRow, pill: WindowRect): void;
}

export const ACCOUNT_ACTIVITY_KINDS: ReadonlySet<PostKind> = new Set([
  'friendship_started',
  'staff_joined',
  'tester_joined',
]);
/** The line of an account-activity moment: a lead and its bold end. */
export function accountActivityTitle(
  row: Pick<FeedRow, 'kind' | 'friendName'>,
  arabic: boolean,
): [lead: string, bold: string] | undefined {
  switch (row.kind) {
    case 'friendship_started':
      return arabic
        ? ['صار صديقًا لـ', row.friendName ?? 'صديق']
        : ['Friends with ', row.friendName ?? 'a friend'];
    case 'staff_joined':
      return arabic ? ['انضم إلى ', 'فريق زمب'] : ['Joined the ', 'Zemb team'];
    case 'tester_joined':
      return arabic ? ['انضم لـ', 'برنامج تجربة زمب'] : ['Joined the ', 'Zemb Tester Program'];
    default:
      return undefined;
  }
}

/** The age of a row, with the marker when its author has hidden the post. */
export const markedAge = (row: Pick<FeedRow, 'hidden' | 'age'>, marker: string): string =>
  row.hidden ? dotted(row.age, marker) : row.age;
