import type { FriendStatus } from '@/profile/profile';
import { notFound } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { blockedBetween, hasBlocked } from '../people/blocks';
import { shownName } from '../people/names';
import { meantBy } from '../people/usernames';
import { type ProfileSettings, settingsFrom } from './settings';

/** Flags are 0 or 1, as the database has them. */
interface Row {
  id: string;
  name: string;
  username: string;
  image: string | null;
  coverUrl: string | null;
  birthDate: string | null;
  createdAt: string;
  donorTier: string | null;
  isPrivate: number;
  isPrime: number;
  restricted: number;
  verifiedManagement: number;
  verifiedIT: number;
  verifiedInvestor: number;
  statusText: string | null;
  statusMood: string | null;
  statusUntil: string | null;
  seals: string | null;
  friendCode: string | null;
  isBroadcast: number | null;
  memorial: string | null;
  friendsSince: string | null;
  theirRequest: string | null;
  myRequest: string | null;
  isBlocked: number;
  blockedByMe: number;
  isFollowed: number;
}

/** Somebody as one viewer stands to them. Every answer about a person is cut from this. */
export interface Person extends Row {
  settings: ProfileSettings;
  isOwn: boolean;
  friendStatus: FriendStatus;
  /** Nothing of them reaches the viewer: after a block, or while their account is closed. */
  isWithheld: boolean;
  /** The viewer may see more than who they are: posts, status, birthday, interests. */
  canSee: boolean;
  takesRequests: boolean;
  takesFollowers: boolean;
}

function statusOf({ friendsSince, theirRequest, myRequest }: Row): FriendStatus {
  if (friendsSince) return 'friends';
  if (theirRequest) return 'pending_in';
  return myRequest ? 'pending_out' : 'none';
}

/** A handle is "me", an id or a username, a former one too; the id wins, so that nobody can name themselves after one. */
export async function personCalled(store: Store, viewer: Viewer, handle: string): Promise<Person> {
  const wanted = handle === 'me' ? viewer.id : handle;
  const row = await store.get<Row & { settings: string | null }>(sql`
    SELECT user.id, ${shownName} AS name, username, image, coverUrl, birthDate, createdAt,
      donorTier, isPrivate, isPrime, restricted, verifiedManagement, verifiedIT, verifiedInvestor,
      settings, statusText, statusMood, statusUntil, seals, friendCode, isBroadcast, memorial,
      (SELECT since FROM friendship WHERE userId = ${viewer.id} AND friendId = user.id) AS friendsSince,
      (SELECT id FROM friendRequest WHERE fromId = user.id AND toId = ${viewer.id}) AS theirRequest,
      (SELECT id FROM friendRequest WHERE fromId = ${viewer.id} AND toId = user.id) AS myRequest,
      ${blockedBetween(viewer.id, sql`user.id`)} AS isBlocked,
      ${hasBlocked(viewer.id, sql`user.id`)} AS blockedByMe,
      EXISTS (SELECT 1 FROM follow WHERE userId = ${viewer.id} AND followedId = user.id) AS isFollowed
    FROM user LEFT JOIN profile ON profile.userId = user.id
    WHERE user.id IN (${wanted}, ${meantBy(wanted.toLowerCase())}) AND emailVerified = 1
    ORDER BY user.id = ${wanted} DESC LIMIT 1`);
  if (!row) throw notFound('There is nobody by this name.');

  const settings = settingsFrom(row.settings);
  const isOwn = row.id === viewer.id;
  const isWithheld = Boolean(row.isBlocked || row.restricted);
  const isReachable = !isWithheld && !row.isBroadcast && !row.memorial;
  return {
    ...row,
    settings,
    isOwn,
    friendStatus: statusOf(row),
    isWithheld,
    canSee: !isWithheld && (isOwn || row.friendsSince !== null || !row.isPrivate),
    takesRequests: isReachable && settings.allowFriendRequests,
    takesFollowers: isReachable && !row.isPrivate,
  };
}
