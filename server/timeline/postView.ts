import type { Comment, Post, PostKind, ReactionKind, RezembCard } from '@/timeline/post';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { signedAddress } from '../files/handOut';
import { hiddenFrom } from '../people/blocks';
import { type ProfileSettings, settingsFrom } from '../profiles/settings';
import { AMONG_FRIENDS, IS_FOR_FRIEND, isDeedShown, isStillFor, passesOn } from './access';
import { isForgottenSleep, isStillPlaying, LONGEST_PLAY } from './moments';
import {
  isProtected,
  type KeptDetails,
  POST_COLUMNS,
  type PostRow,
  type ShownDetails,
  storedDetails,
} from './posts';

const PREVIEWED_COMMENTS = 3;
const SHOWN_REACTORS = 10;

interface Person {
  id: string;
  name: string;
  username: string;
  displayName: string | null;
  image: string | null;
  flock: string | null;
  allowsRezemb: number;
  cardUsername: number;
  verifiedManagement: number;
  verifiedIT: number;
  verifiedInvestor: number;
  donorTier: string | null;
  isMourned: number;
  /** Whether a block stands between them and the viewer. */
  isHidden: number;
  /** Whether their profile is private, and the viewer no friend of theirs. */
  isClosed: number;
  /** Of their profile, as stored. */
  settings: string | null;
}

type Reaction = [userId: string, kind: ReactionKind, isBlack: number];

interface CommentPreview {
  id: string;
  userId: string;
  body: string;
  createdAt: string;
  parentCommentId: string | null;
  replyToCommentId: string | null;
  details: Partial<Comment>;
}

/** What others did with a post. */
interface Echo {
  seen: number;
  audience: number;
  parts: number;
  comments: number;
  reactions: Reaction[];
  latest: CommentPreview[];
  /** Whether its picture may be shown: see `passesOn`. */
  pictured: number;
}

type Counts = Omit<Echo, 'reactions' | 'latest'>;

/** A timeline row tells these by their kind. Opened by itself, such a post has only its words. */
const HAPPENINGS: Partial<Record<PostKind, string>> = {
  joined: 'joined Zemb',
  birthday: 'is having a birthday',
};
export const shownBody = ({ body, kind }: Pick<PostRow, 'body' | 'kind'>) => body || (HAPPENINGS[kind] ?? '');

/** As it is noted once its player begins another game. */
const FORGOTTEN_PLAY = { playSessionActive: false, playSessionMinutes: LONGEST_PLAY };

/** As it is noted once its author wakes up, or sleeps again. */
const FORGOTTEN_SLEEP = { sheepClosed: true };

export const isCommentShown = (
  viewer: Viewer,
) => sql`postId = post.id AND deletedAt IS NULL AND comment.hidden = 0
  AND ${isDeedShown(viewer, sql`comment.userId`)}`;
export const isReactionShown = (viewer: Viewer) =>
  sql`postId = post.id AND ${isDeedShown(viewer, sql`reaction.userId`)}`;

/** Of the further parts of a thread. */
export const isPartShown = (viewer: Viewer) => sql`part.chainId = post.id AND part.id != post.id
  AND part.deletedAt IS NULL AND (part.hidden = 0 OR part.authorId = ${viewer.id})`;

/** One query for a whole page, and one row for each post: many small rows cost more than reading a list. */
async function echoesOf(store: Store, viewer: Viewer, rows: PostRow[]): Promise<Map<string, Echo>> {
  const previewed = isCommentShown(viewer);
  const unseen = hiddenFrom(viewer.id);
  const found = await store.all<Record<keyof Echo | 'id', string>>(sql`
    SELECT post.id, ${passesOn(viewer)} AS pictured,
      (SELECT count(*) FROM seen WHERE postId = post.id AND userId NOT IN ${unseen}
        AND ${isStillFor(sql`seen.userId`)}) AS seen,
      (SELECT count(*) FROM friendship WHERE userId = post.authorId AND friendId NOT IN ${unseen}
        AND ${IS_FOR_FRIEND}) AS audience,
      (SELECT count(*) FROM post AS part WHERE ${isPartShown(viewer)}) AS parts,
      (SELECT count(*) FROM comment WHERE ${previewed}) AS comments,
      (SELECT json_group_array(json_array(userId, kind, isBlack)) FROM
        (SELECT * FROM reaction WHERE ${isReactionShown(viewer)} ORDER BY createdAt DESC)) AS reactions,
      (SELECT json_group_array(json_object('id', id, 'userId', userId, 'body', body, 'createdAt', createdAt,
          'parentCommentId', parentCommentId, 'replyToCommentId', replyToCommentId, 'details', json(details)))
        FROM (SELECT * FROM (SELECT * FROM comment WHERE ${previewed}
          ORDER BY createdAt DESC LIMIT ${PREVIEWED_COMMENTS}) ORDER BY createdAt)) AS latest
    FROM post WHERE post.id IN ${anyOf(rows.map(({ id }) => id))}`);
  return new Map(
    found.map(({ id, reactions, latest, ...counts }) => [
      id,
      { reactions: JSON.parse(reactions), latest: JSON.parse(latest), ...(counts as unknown as Counts) },
    ]),
  );
}

async function peopleById(
  store: Store,
  viewer: Viewer,
  ids: (string | undefined)[],
): Promise<Map<string, Person>> {
  const people = await store.all<Person>(
    sql`SELECT id, name, username, displayName, image, flock, allowsRezemb, cardUsername,
        verifiedManagement, verifiedIT, verifiedInvestor, donorTier, settings,
        memorial IS NOT NULL AS isMourned, id IN ${hiddenFrom(viewer.id)} AS isHidden,
        isPrivate AND NOT isAdmin AND id != ${viewer.id} AND NOT EXISTS
          (SELECT 1 FROM friendship WHERE friendship.userId = ${viewer.id} AND friendId = user.id) AS isClosed
      FROM user LEFT JOIN profile ON profile.userId = user.id WHERE id IN ${anyOf([...new Set(ids)].filter((id) => id !== undefined))}`,
  );
  return new Map(people.map((person) => [person.id, person]));
}

interface Opened {
  row: PostRow;
  shown: ShownDetails;
  kept: KeptDetails;
}

const opened = (row: PostRow): Opened => ({ row, ...storedDetails(row) });

/** The posts that a page's re-posts show. */
async function originalsOf(store: Store, rows: PostRow[]): Promise<Map<string, Opened>> {
  const ids = rows.flatMap(({ rezembOf }) => rezembOf ?? []);
  if (ids.length === 0) return new Map();
  const originals = await store.all<PostRow>(
    sql`SELECT ${POST_COLUMNS} FROM post WHERE post.id IN ${anyOf(ids)}`,
  );
  return new Map(originals.map((row) => [row.id, opened(row)]));
}

/** Turns rows into posts as this viewer sees them, with a few queries for the whole page. */
export async function toPosts(house: House, viewer: Viewer, rows: PostRow[]): Promise<Post[]> {
  const { store } = house;
  if (rows.length === 0) return [];
  const [echoes, originals] = await Promise.all([echoesOf(store, viewer, rows), originalsOf(store, rows)]);
  // Some may just have gone with their author's account.
  const page = rows.filter(({ id }) => echoes.has(id)).map(opened);
  const people = await peopleById(store, viewer, [
    ...page.flatMap(({ row, kept }) => [row.authorId, kept.friendId, ...(kept.taggedUserIds ?? [])]),
    ...[...originals.values()].map(({ row }) => row.authorId),
    ...[...echoes.values()].flatMap(({ reactions, latest }) => [
      ...reactions.slice(0, SHOWN_REACTORS).map(([userId]) => userId),
      ...latest.map(({ userId }) => userId),
    ]),
  ]);
  return page.map(({ row, shown, kept }) => {
    const echo = echoes.get(row.id)!;
    const visible = echo.pictured ? shown : Object.assign({}, shown, { imageUrl: undefined, spoiler: false });
    const opened = { row, kept, shown: withAddresses(house, viewer, row, visible) };
    const post = toPost(viewer, opened, echo, people);
    const original = originals.get(row.rezembOf ?? '');
    return original ? Object.assign(post, rezembFields(original, people)) : post;
  });
}

function toPost(
  viewer: Viewer,
  { row, shown, kept: { taggedUserIds = [], friendId } }: Opened,
  echo: Echo,
  people: Map<string, Person>,
): Post {
  const { id, authorId, audience } = row;
  const author = people.get(authorId);
  const friend = people.get(friendId ?? '');
  const [, ownKind = null, ownBlack = 0] = echo.reactions.find(([userId]) => userId === viewer.id) ?? [];
  const comments = echo.latest.map((comment) => toComment(comment, echo.latest, people));
  // No literal here begins with a spread: Node then makes a new hidden class for each further field of each object,
  // which costs a page as much as all its queries.
  return {
    id,
    ...shown,
    kind: row.kind,
    createdAt: row.createdAt,
    body: shownBody(row),
    audience,
    authorId,
    ...(author && authorFields(author, row)),
    ...chosenFields(settingsFrom(author?.settings), row),
    ...(shown.playSessionActive && !isStillPlaying(row) && FORGOTTEN_PLAY),
    ...(isForgottenSleep(row) && FORGOTTEN_SLEEP),
    hidden: row.hidden === 1,
    // A stranger may find somebody by their arrival whose posts take no answer of theirs (`feed`).
    isBroadcast: row.isBroadcast === 1 || (row.kind === 'joined' && author?.isClosed === 1),
    timelinePinned: row.timelinePinned === 1,
    profilePinned: row.profilePinned === 1,
    commentsDisabled: row.commentsDisabled === 1,
    editedAt: row.editedAt,
    rezembOf: row.rezembOf,
    seenCount: echo.seen,
    publicSeenCount: AMONG_FRIENDS.includes(audience) ? null : echo.seen,
    audienceCount: echo.audience,
    chainCount: echo.parts,
    ...reactionFields(viewer, echo.reactions, people),
    viewerReaction: ownKind,
    viewerSheepBlack: ownBlack === 1,
    commentCount: echo.comments,
    recentComments: comments,
    latestComment: comments.at(-1) ?? null,
    taggedFriends: taggedUserIds.flatMap((userId) => {
      const tagged = people.get(userId);
      // Who keeps their profile from strangers is not named to them by others, with where they are.
      const isNamed = !tagged?.isClosed || AMONG_FRIENDS.includes(audience);
      return tagged && !tagged.isHidden && isNamed ? [{ id: userId, ...face(tagged) }] : [];
    }),
    ...(friend && {
      friendName: friend.name,
      friendDisplayName: friend.displayName,
      friendUsername: friend.username,
    }),
  };
}

/** A re-post holds no copy of its original, so that edits and hidden cities hold there too. */
function rezembFields({ row, shown }: Opened, people: Map<string, Person>) {
  const author = people.get(row.authorId);
  const { originLabel = shown.originLabel } = chosenFields(settingsFrom(author?.settings), row);
  const rezemb: RezembCard = {
    name: author?.displayName || author?.name || '',
    username: author?.cardUsername ? author.username : undefined,
    text: row.body,
    createdAt: row.createdAt,
    originLabel,
    targetTitle: shown.targetTitle,
    targetType: shown.targetType,
    targetSubtitle: shown.targetArtist,
    artworkUrl:
      shown.targetCoverUrl ?? (shown.targetPosterPath ? `/t/p/w342${shown.targetPosterPath}` : null),
  };
  return { rezemb, spoiler: shown.spoiler };
}

const face = ({ displayName, name, username, image }: Person) => ({
  name: displayName || name,
  username,
  avatarUrl: image,
});

const authorFields = (author: Person, { allowsRezemb }: PostRow) => ({
  name: author.name,
  displayName: author.displayName,
  username: author.username,
  avatarUrl: author.image,
  flock: author.flock,
  authorMourned: author.isMourned === 1,
  // Said in so many words: a missing answer means "no" in one place of the app and "yes" in another.
  authorAllowsRezemb: author.allowsRezemb === 1 && allowsRezemb !== 0,
  authorCardUsername: author.cardUsername === 1,
  verifiedManagement: author.verifiedManagement === 1,
  verifiedIT: author.verifiedIT === 1,
  verifiedInvestor: author.verifiedInvestor === 1,
  donorTier: author.donorTier,
});

/** What the author has chosen holds for the posts from before too. */
const chosenFields = ({ hideCity, bubbleBorder, bubbleGlitter }: ProfileSettings, { kind }: PostRow) => ({
  ...(hideCity && { originLabel: null, ...(kind.startsWith('sleep_') && { location: null }) }),
  ...((bubbleBorder || bubbleGlitter) && { authorBubble: { border: bubbleBorder, glitter: bubbleGlitter } }),
});

function reactionFields(viewer: Viewer, reactions: Reaction[], people: Map<string, Person>) {
  const counts = new Map<ReactionKind, number>();
  for (const [, kind] of reactions) counts.set(kind, (counts.get(kind) ?? 0) + 1);
  return {
    reactions: [...counts].map(([emoji, count]) => ({ emoji, count })),
    topReactors: reactions.slice(0, SHOWN_REACTORS).flatMap(([userId, emoji]) => {
      const reactor = people.get(userId);
      return reactor ? [{ emoji, ...face(reactor), isOwn: userId === viewer.id }] : [];
    }),
    sheepBlack: reactions
      .filter(([, kind]) => kind === 'sheep')
      .map(([, , isBlack]) => isBlack === 1)
      .reverse(),
  };
}

/** The addresses at which this reader gets a post's files. A protected photo's names the post and its number. */
function withAddresses(house: House, viewer: Viewer, row: PostRow, shown: ShownDetails): ShownDetails {
  const signed = <Address extends string | null | undefined>(url: Address) =>
    signedAddress(house, viewer.id, url);
  const photo = (url: string, number: number) =>
    isProtected(row) ? `/api/mobile/posts/${row.id}/photos/${number}` : signed(url);
  const addresses = {
    imageUrl: shown.imageUrl && photo(shown.imageUrl, 0),
    extraImageUrls: shown.extraImageUrls?.map((url, index) => photo(url, index + 1)),
    videoUrl: signed(shown.videoUrl),
    voiceNoteUrl: signed(shown.voiceNoteUrl),
  };
  return Object.assign({}, shown, addresses);
}

function toComment(
  { id, userId, details, ...comment }: CommentPreview,
  shown: CommentPreview[],
  people: Map<string, Person>,
): Comment {
  const person = people.get(userId);
  const isTeamReply = person?.verifiedManagement === 1;
  const answered = people.get(shown.find((other) => other.id === comment.replyToCommentId)?.userId ?? '');
  return {
    id,
    ...details,
    ...comment,
    ...(person ? face(person) : { name: '' }),
    isTeamReply,
    ...(isTeamReply && { profileTappable: settingsFrom(person.settings).teamReplyProfileTappable }),
    replyToName: answered && face(answered).name,
  };
}
