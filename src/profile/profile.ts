/** People as the server sends them. The server imports these same types. */
import type { Memorial } from '@/core/seals/prayerCards';
import type { ListedPerson } from '@/media/friendChoice';
import type { Post, ReactionFace } from '@/timeline/post';

/** "pending_in": they asked. "pending_out": the viewer asked. */
export type FriendStatus = 'none' | 'friends' | 'pending_in' | 'pending_out';

export const RELATIONSHIP_ACTIONS = [
  'friend',
  'accept',
  'decline',
  'cancel',
  'unfriend',
  'follow',
  'block',
  'unblock',
] as const;
export type RelationshipAction = (typeof RELATIONSHIP_ACTIONS)[number];

export const REPORT_REASONS = ['spam', 'harassment', 'inappropriate', 'impersonation', 'other'] as const;
export type ReportReason = (typeof REPORT_REASONS)[number];

export type ProfileAction =
  /** `value` tells whether to follow: without it a follower stops, which after a lost answer would be wrong. */
  | { action: RelationshipAction; requestId?: string | null; friendCode?: string; value?: boolean }
  | { action: 'postAlert'; on: boolean }
  | { action: 'report'; reason: ReportReason }
  | { action: 'reportPassing' }
  | { action: 'pray'; card: string }
  | { action: 'visit'; openingId: string };

/** The flags are older than the seals, and count only where those are absent. */
export interface Sealed {
  seals?: string[];
  verifiedManagement?: boolean;
  verifiedIT?: boolean;
  verifiedInvestor?: boolean;
  verifiedTester?: boolean;
}

/** A list wins over its single twin, also when it is empty. */
export interface Interests {
  soccerTeams?: string[];
  soccerTeam?: string | null;
  nbaTeams?: string[];
  nbaTeam?: string | null;
  consoles?: string[];
}

export interface Identity extends Sealed {
  name?: string;
  username?: string | null;
  avatarUrl?: string | null;
}

/** What the full profile and its card both show. */
export interface Appearing extends Identity {
  coverUrl?: string | null;
  statusText?: string | null;
  statusMood?: string | null;
  isOwn?: boolean;
  isBroadcast?: boolean;
  /** Withheld from the viewer, as after a block: only `canUnblock` comes with it. */
  obscured?: boolean;
  canUnblock?: boolean;
  friendStatus?: FriendStatus;
  requestId?: string;
  allowFriendRequests?: boolean;
  requiresFriendCode?: boolean;
  followEnabled?: boolean;
  isFollowing?: boolean;
  followers?: number;
  postCount?: number;
}

export interface Profile extends Appearing, Interests {
  id: string;
  bio?: string;
  asleep?: boolean;
  /** Whether the viewer may see the posts. */
  canSee?: boolean;
  following?: number;
  innerCircleFlexCount?: number;
  innerCircleListOpen?: boolean;
  joinedAt?: string;
  birthDate?: string | null;
  hideAge?: boolean;
  hogwartsHouse?: string;
  flair?: string;
  flairColor?: string;
  favoriteShow?: { title: string } | null;
  favoriteMovie?: { title: string } | null;
  favoriteCharacter?: string;
  favoriteCharacterMedia?: string;
  showWatchingButton?: boolean;
  showStatsButton?: boolean;
  donorTier?: string | null;
  memorial?: Memorial | null;
  /** The viewer hears of this person's posts; `postAlertsEnabled` is the viewer's switch for all such alerts. */
  postAlert?: boolean;
  postAlertsEnabled?: boolean;
}

export interface ProfilePosts {
  posts: Post[];
  nextCursor: string | null;
}

export interface ProfileAnswer extends ProfilePosts {
  profile: Profile;
}

export interface ProfilePreview extends Appearing {
  userId: string;
  accountAge?: string;
  accountUnavailable?: boolean;
  mourned?: boolean;
  /** Without it the card has no footer; null reads as none. */
  mutualFriends?: number | null;
  friendshipHistory?: { startedAt: string; endedAt?: string | null };
  viewerIsAdmin?: boolean;
}

export interface AccountInfo {
  info: Identity & Interests & { joinedAt: string };
}

export interface ProfileSectionPage {
  locked?: boolean;
  people?: ListedPerson[];
  /** How many more people there are than the list shows. */
  hidden?: number;
  rank?: { rank?: number; points: number };
  watching?: { kind: 'movie' | 'show'; targetId: string | number; title: string }[];
  badges?: {
    id: string;
    name: string;
    description: string;
    earnedAt?: string;
    progress?: number;
    threshold?: number;
  }[];
  activity?: { id: string; type: string; detail?: string | null; createdAt: string; points: number }[];
}

export interface FriendsList {
  friends: (ListedPerson & { starred: boolean })[];
  blocked?: { id: string; name?: string }[];
  circleOn: boolean;
  isPublicFigure: boolean;
  friendCode?: string | null;
}

export type FriendsAction =
  { action: 'star' | 'unstar' | 'unblock'; userId: string } | { action: 'rotateFriendCode' };

/** What stands by somebody's name, until a time or until they change it. */
export interface SentStatus {
  mood: ReactionFace | null;
  text: string;
  until: string | null;
}

export const STATUS_LENGTH = 80;

export const FRIENDS_PATH = '/api/mobile/friends';

/** A handle is a username, a user id or "me". */
export const profilePath = (handle: string) => `/api/mobile/profiles/${encodeURIComponent(handle)}`;

export const teamsOf = ({ soccerTeams, soccerTeam, nbaTeams, nbaTeam }: Interests): string[] =>
  [...(soccerTeams ?? [soccerTeam]), ...(nbaTeams ?? [nbaTeam])].flatMap((team) => team || []);

/** The file name of a team's logo. */
export const teamSlug = (name: string) =>
  name
    .toLowerCase()
    .replaceAll('é', 'e')
    .replaceAll('ç', 'c')
    .replaceAll('ğ', 'g')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
