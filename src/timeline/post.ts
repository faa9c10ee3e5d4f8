/** Posts and timeline pages as the server sends them. The server imports these same types. */

/** The system makes posts of its own (arrivals, birthdays, …); kinds unknown to this build are kept too. */
export type PostKind =
  | 'post'
  | 'photo'
  | 'video'
  | 'sticker'
  | 'quote'
  | 'character_quote'
  | 'voice_note'
  | 'text'
  | 'roadmap'
  | 'sleep_start'
  | 'sleep_end'
  | 'friendship_started'
  | 'staff_joined'
  | 'tester_joined'
  | 'joined'
  | 'avatar_changed'
  | 'cover_changed'
  | 'birthday'
  | 'ramadan_fajr'
  | 'ramadan_maghrib'
  | 'travel_arrival'
  | 'premium_activated'
  | (string & {});

export const ALL_AUDIENCES = [
  'everyone',
  'friends',
  'inner_circle',
  'lock',
  'primes',
  'men_only',
  'men_only_public',
  'girls_only',
  'girls_only_public',
] as const;
export type PostAudience = (typeof ALL_AUDIENCES)[number];

/** The five faces, and the sheep that sleep posts collect. */
export const REACTION_FACES = ['smile', 'laugh', 'shock', 'sad', 'heart'] as const;
export const REACTION_KINDS = [...REACTION_FACES, 'sheep'] as const;
export type ReactionFace = (typeof REACTION_FACES)[number];
export type ReactionKind = (typeof REACTION_KINDS)[number];

export type TargetType = 'track' | 'movie' | 'show' | 'episode' | 'book' | 'game';
export type BookStatus = 'reading' | 'finished' | 'abandoned';

/** A comment as rows preview it. */
export interface Comment {
  id?: string | null;
  createdAt?: string | null;
  parentCommentId?: string | null;
  replyToCommentId?: string | null;
  replyToName?: string | null;
  name: string;
  username?: string | null;
  /** False hides the handle. */
  profileTappable?: boolean | null;
  isTeamReply?: boolean | null;
  body: string;
  avatarUrl?: string | null;
  location?: string | null;
  stickerUrl?: string | null;
  /** A sticker key: the picture lies at `/stickers/{key}.webp`. */
  sticker?: string | null;
  /** Private path of the server, fetched with the session. */
  photoUrl?: string | null;
}

/** The card that a re-post carries, as it stood when the re-post was made. */
export interface RezembCard {
  name: string;
  username?: string | null;
  text?: string | null;
  createdAt?: string | null;
  originLabel?: string | null;
  targetTitle?: string | null;
  targetType?: string | null;
  targetSubtitle?: string | null;
  artworkUrl?: string | null;
}

export interface TopReactor {
  name: string;
  avatarUrl?: string | null;
  emoji: ReactionKind;
  username?: string | null;
  /** Whether it is the reader. */
  isOwn?: boolean;
}

/** One viewer of a post. */
export interface Seer {
  userId: string;
  displayName?: string | null;
  name: string;
  avatarUrl?: string | null;
  image?: string | null;
  username?: string | null;
  screenshotted?: boolean;
  emoji?: ReactionKind | null;
}

export interface TaggedFriend {
  id: string;
  name: string;
  username?: string | null;
  avatarUrl?: string | null;
}

export interface Post {
  id: string;
  kind: PostKind;
  /** ISO 8601. */
  createdAt: string;
  body: string;
  reactions: { count: number; emoji?: ReactionKind }[];

  authorId?: string | null;
  name?: string | null;
  displayName?: string | null;
  /** Without "@". */
  username?: string | null;
  avatarUrl?: string | null;
  /** Stands in for a missing `avatarUrl`. */
  image?: string | null;
  verifiedManagement?: boolean | null;
  verifiedIT?: boolean | null;
  verifiedInvestor?: boolean | null;
  donorTier?: string | null;

  originLabel?: string | null;
  audience?: PostAudience | null;
  seenCount?: number | null;
  audienceCount?: number | null;
  /** Null unless the post is public. */
  publicSeenCount?: number | null;
  chainCount?: number | null;
  commentsDisabled?: boolean | null;
  hidden?: boolean | null;
  profilePinned?: boolean | null;
  timelinePinned?: boolean | null;
  spoiler?: boolean | null;
  isBroadcast?: boolean | null;
  editedAt?: string | null;

  /** The first photo; the sticker of a sticker post; the still of a video. */
  imageUrl?: string | null;
  extraImageUrls?: string[] | null;
  videoUrl?: string | null;
  videoDurationMs?: number | null;
  voiceNoteUrl?: string | null;
  voiceNoteDurationMs?: number | null;
  stickerPackId?: string | null;

  targetType?: TargetType | null;
  targetId?: string | null;
  showId?: string | null;
  targetTitle?: string | null;
  targetArtist?: string | null;
  targetAlbum?: string | null;
  /** Begins with the four-digit year. */
  targetReleaseDate?: string | null;
  targetCoverUrl?: string | null;
  /** Path at the film picture service. */
  targetPosterPath?: string | null;
  bookStatus?: BookStatus | null;
  seasonNumber?: number | null;
  episodeSeasonNumber?: number | null;
  episodeNumber?: number | null;
  /** 1 to 10. */
  authorRating?: number | null;
  characterName?: string | null;

  location?: string | null;
  locationIsCheckin?: boolean | null;
  linkUrl?: string | null;
  linkPreviewDomain?: string | null;
  linkPreviewTitle?: string | null;

  viewerReaction?: ReactionKind | null;
  topReactors?: TopReactor[] | null;
  commentCount?: number | null;
  latestComment?: Comment | null;
  /** In time order, newest last. */
  recentComments?: Comment[] | null;
  taggedFriends?: TaggedFriend[] | null;
  feeling?: ReactionFace | null;

  /** A second text that depends on the kind: "nap", "nap_overrun", "rezemb" or a weather line. */
  title?: string | null;
  sheepClosed?: boolean | null;
  authorMourned?: boolean;
  /** One per sheep; true is a black one. */
  sheepBlack?: boolean[] | null;
  viewerSheepBlack?: boolean | null;
  flock?: string | null;

  rezemb?: RezembCard | null;
  rezembOf?: string | null;
  authorAllowsRezemb?: boolean | null;
  /** False leaves the handle off share cards. */
  authorCardUsername?: boolean | null;
  authorBubble?: BubbleStyle;

  playSessionActive?: boolean | null;
  playSessionMinutes?: number | null;

  /** The other person of a "friendship_started" moment. */
  friendDisplayName?: string | null;
  friendName?: string | null;
  friendUsername?: string | null;
}

/** What people write themselves. The words of all other posts are the server's, and the app reads figures out of them. */
export const WRITTEN_KINDS: ReadonlySet<PostKind> = new Set([
  'post',
  'text',
  'quote',
  'photo',
  'video',
  'sticker',
  'voice_note',
  'character_quote',
]);

/** Whether the words of a post are its author's to change. */
export const isWritten = ({ kind, rezembOf }: Pick<Post, 'kind' | 'rezembOf'>): boolean =>
  !rezembOf && WRITTEN_KINDS.has(kind);

export const postPath = (id: string) => `/api/mobile/posts/${encodeURIComponent(id)}`;

export type FeedTab = 'friends' | 'circle' | 'primes';

/** One page of the timeline, newest first, with what the cover above it shows. */
export interface FeedPage {
  posts: Post[];
  /** Null or absent at the end. */
  nextCursor?: string | null;
  user: { id: string; name: string; image?: string | null };
  profile: {
    displayName?: string | null;
    avatarUrl?: string | null;
    coverUrl?: string | null;
    travelMode?: boolean | null;
    travelCity?: string | null;
    homeCity?: string | null;
  };
  pinned?: { body: string } | null;
  /** Another one once the reader has a new friend, or stands in another Inner Circle. */
  ties?: string;
  hasInnerCircleAccess: boolean;
  hasPrimesAccess?: boolean | null;
}

export interface SentReaction {
  reaction: ReactionKind;
  /** Whether it is to be there. Without it a reaction that is there goes, also one made on another device just now. */
  value?: boolean;
}

/** Answer to a reaction: the viewer's reaction after the change. */
export interface ReactionAnswer {
  reaction: ReactionKind | null;
  sheepClosed?: boolean;
}

/** The edge that an author has chosen for their thoughts. Glitter without a colour is golden. */
export interface BubbleStyle {
  border: string;
  glitter: boolean;
}
