import type { Comment, Post, PostAudience, PostKind, ReactionKind } from '@/timeline/post';
import type { Viewer } from '../house';
import { notFound } from '../refusal';
import { anyOf, newId, type Sql, type Store, sql } from '../store';
import { visibleTo } from './access';
import { kindWords, searchable } from './searchText';

/**
 * A chain of posts shares the id of its first post as `chainId`, and that post's audience and recipients. What
 * no query looks at lies in `details`, in the very form in which the app reads it.
 */
export const tables = `
  CREATE TABLE IF NOT EXISTS post (
    id TEXT PRIMARY KEY,
    authorId TEXT NOT NULL,
    kind TEXT NOT NULL,
    audience TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    chainId TEXT NOT NULL,
    rezembOf TEXT,
    hidden INTEGER NOT NULL DEFAULT 0,
    isBroadcast INTEGER NOT NULL DEFAULT 0,
    timelinePinned INTEGER NOT NULL DEFAULT 0,
    profilePinned INTEGER NOT NULL DEFAULT 0,
    commentsDisabled INTEGER NOT NULL DEFAULT 0,
    editedAt TEXT,
    deletedAt TEXT,
    idempotencyKey TEXT,
    words TEXT NOT NULL,
    details TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS postByTime ON post (createdAt, id) WHERE id = chainId AND deletedAt IS NULL;
  CREATE INDEX IF NOT EXISTS postByAuthor ON post (authorId, createdAt);
  CREATE INDEX IF NOT EXISTS postByChain ON post (chainId, createdAt);
  CREATE INDEX IF NOT EXISTS postPinned ON post (createdAt) WHERE timelinePinned = 1;
  CREATE UNIQUE INDEX IF NOT EXISTS postOnce ON post (authorId, idempotencyKey);

  CREATE TABLE IF NOT EXISTS postRecipient (
    chainId TEXT NOT NULL,
    userId TEXT NOT NULL,
    PRIMARY KEY (chainId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS reaction (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    kind TEXT NOT NULL,
    isBlack INTEGER NOT NULL DEFAULT 0,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS seen (
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    at TEXT NOT NULL,
    captured INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (postId, userId)
  ) WITHOUT ROWID;

  CREATE TABLE IF NOT EXISTS comment (
    id TEXT PRIMARY KEY,
    postId TEXT NOT NULL,
    userId TEXT NOT NULL,
    body TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    parentCommentId TEXT,
    replyToCommentId TEXT,
    deletedAt TEXT,
    details TEXT NOT NULL DEFAULT '{}'
  );
  CREATE INDEX IF NOT EXISTS commentByPost ON comment (postId, createdAt) WHERE deletedAt IS NULL;
`;

/** What a post is about and carries, beside what the table has columns for. */
export interface PostDetails
  extends Pick<
    Post,
    | 'originLabel'
    | 'spoiler'
    | 'imageUrl'
    | 'extraImageUrls'
    | 'videoUrl'
    | 'videoDurationMs'
    | 'voiceNoteUrl'
    | 'voiceNoteDurationMs'
    | 'stickerPackId'
    | 'targetType'
    | 'targetId'
    | 'showId'
    | 'targetTitle'
    | 'targetArtist'
    | 'targetAlbum'
    | 'targetReleaseDate'
    | 'targetCoverUrl'
    | 'targetPosterPath'
    | 'bookStatus'
    | 'seasonNumber'
    | 'episodeSeasonNumber'
    | 'episodeNumber'
    | 'authorRating'
    | 'characterName'
    | 'location'
    | 'locationIsCheckin'
    | 'feeling'
    | 'title'
    | 'sheepClosed'
    | 'rezemb'
    | 'playSessionActive'
    | 'playSessionMinutes'
  > {
  taggedUserIds?: string[];
  pollOptions?: string[];
  /** The other person of a new friendship. */
  friendId?: string;
  place?: { lat?: number; lng?: number; presetKey?: string };
}

export interface NewPost {
  authorId: string;
  kind: PostKind;
  body?: string;
  audience?: PostAudience;
  recipientIds?: string[];
  /** The first post of the chain that this one continues. */
  chainId?: string;
  createdAt?: Date;
  idempotencyKey?: string;
  rezembOf?: string;
  commentsDisabled?: boolean;
  isBroadcast?: boolean;
  timelinePinned?: boolean;
  details?: PostDetails;
}

/** The statements that create a post, to be run together with whatever belongs to it. */
export function postStatements(post: NewPost, id = newId()): Sql[] {
  const { details = {}, body = '', chainId = id } = post;
  const words = [
    body,
    details.targetTitle,
    details.targetArtist,
    details.characterName,
    details.location,
    kindWords(post.kind, details.targetType),
  ];
  return [
    sql`INSERT INTO post (id, authorId, kind, audience, body, createdAt, chainId, rezembOf, isBroadcast,
        timelinePinned, commentsDisabled, idempotencyKey, words, details)
      VALUES (${id}, ${post.authorId}, ${post.kind}, ${post.audience ?? 'friends'}, ${body},
        ${post.createdAt ?? new Date()}, ${chainId}, ${post.rezembOf}, ${post.isBroadcast ?? false},
        ${post.timelinePinned ?? false}, ${post.commentsDisabled ?? false}, ${post.idempotencyKey},
        ${searchable(words.filter(Boolean).join(' '))}, ${JSON.stringify(details)})`,
    ...(post.recipientIds ?? []).map(
      (userId) => sql`INSERT OR IGNORE INTO postRecipient (chainId, userId) VALUES (${chainId}, ${userId})`,
    ),
  ];
}

export async function addPost(store: Store, post: NewPost): Promise<string> {
  const id = newId();
  await store.batch(postStatements(post, id));
  return id;
}

export interface PostRow {
  id: string;
  authorId: string;
  kind: PostKind;
  audience: PostAudience;
  body: string;
  createdAt: string;
  chainId: string;
  rezembOf: string | null;
  hidden: number;
  isBroadcast: number;
  timelinePinned: number;
  profilePinned: number;
  commentsDisabled: number;
  editedAt: string | null;
  details: string;
}

export const POST_COLUMNS = sql`post.id, post.authorId, post.kind, post.audience, post.body, post.createdAt,
  post.chainId, post.rezembOf, post.hidden, post.isBroadcast, post.timelinePinned, post.profilePinned,
  post.commentsDisabled, post.editedAt, post.details`;

/** A post that this person may see. Whoever may not is told the same as for a post that never was. */
export async function visiblePost(store: Store, viewer: Viewer, id: string): Promise<PostRow> {
  const row = await store.get<PostRow>(
    sql`SELECT ${POST_COLUMNS} FROM post WHERE post.id = ${id} AND ${visibleTo(viewer)}`,
  );
  if (!row) throw notFound('This post is no longer available.');
  return row;
}

/** Photos for a narrow circle go through the server, which looks at the reader each time. */
export const isProtected = ({ audience, kind }: Pick<PostRow, 'audience' | 'kind'>) =>
  kind !== 'sticker' && !['everyone', 'friends', 'men_only_public', 'girls_only_public'].includes(audience);

const isPublic = (audience: PostAudience) => audience === 'everyone' || audience.endsWith('_public');

interface Person {
  id: string;
  name: string;
  username: string;
  displayName: string | null;
  image: string | null;
  gender: string | null;
  flock: string | null;
  allowsRezemb: number;
  cardUsername: number;
  verifiedManagement: number;
  verifiedIT: number;
  verifiedInvestor: number;
  donorTier: string | null;
}

interface CommentRow extends Omit<Comment, 'name'> {
  postId: string;
  userId: string;
  details: string;
}

const PREVIEWED_COMMENTS = 3;
const SHOWN_REACTORS = 10;

interface ReactionRow {
  postId: string;
  userId: string;
  kind: ReactionKind;
  isBlack: number;
}

function grouped<Row extends { postId: string }>(rows: Row[]): (postId: string) => Row[] {
  const groups = new Map<string, Row[]>();
  for (const row of rows) {
    const group = groups.get(row.postId);
    if (group) group.push(row);
    else groups.set(row.postId, [row]);
  }
  return (postId) => groups.get(postId) ?? [];
}

async function audienceSizes(store: Store, rows: PostRow[]): Promise<(row: PostRow) => number> {
  const authors = await store.all<{ userId: string; friends: number; circle: number }>(
    sql`SELECT userId, count(*) AS friends, sum(innerCircle) AS circle FROM friendship
      WHERE userId IN ${anyOf(rows.map(({ authorId }) => authorId))} GROUP BY userId`,
  );
  const ofAuthor = new Map(authors.map((author) => [author.userId, author]));

  const locked = rows.filter(({ audience }) => audience === 'lock').map(({ chainId }) => chainId);
  const recipients = locked.length
    ? await store.all<{ chainId: string; count: number }>(
        sql`SELECT chainId, count(*) AS count FROM postRecipient WHERE chainId IN ${anyOf(locked)} GROUP BY chainId`,
      )
    : [];
  const ofChain = new Map(recipients.map(({ chainId, count }) => [chainId, count]));

  const gendered = rows.filter(({ audience }) => /^(men|girls)_only$/.test(audience));
  const genders = gendered.length
    ? await store.all<{ userId: string; men: number; girls: number }>(
        sql`SELECT userId, sum(gender = 'male') AS men, sum(gender = 'female') AS girls
          FROM friendship JOIN user ON user.id = friendId
          WHERE userId IN ${anyOf(gendered.map(({ authorId }) => authorId))} GROUP BY userId`,
      )
    : [];
  const gendersOf = new Map(genders.map((author) => [author.userId, author]));

  return ({ audience, authorId, chainId }) => {
    if (audience === 'lock') return ofChain.get(chainId) ?? 0;
    if (audience === 'inner_circle') return ofAuthor.get(authorId)?.circle ?? 0;
    if (audience === 'men_only') return gendersOf.get(authorId)?.men ?? 0;
    if (audience === 'girls_only') return gendersOf.get(authorId)?.girls ?? 0;
    return ofAuthor.get(authorId)?.friends ?? 0;
  };
}

/** Turns rows into posts as this viewer sees them, with a handful of queries for the whole page. */
export async function toPosts(store: Store, viewer: Viewer, rows: PostRow[]): Promise<Post[]> {
  if (rows.length === 0) return [];
  const list = rows.map(({ id }) => id);
  const ids = anyOf(list);
  const each = (query: Sql) => store.all<{ postId: string; count: number }>(query);
  const [reactions, comments, commentCounts, seenCounts, chainCounts, audienceSize] = await Promise.all([
    store.all<ReactionRow>(
      sql`SELECT postId, userId, kind, isBlack FROM reaction WHERE postId IN ${ids} ORDER BY createdAt DESC`,
    ),
    store.all<CommentRow>(
      sql`SELECT comment.id, comment.postId, comment.userId, comment.body, comment.createdAt, parentCommentId,
          replyToCommentId, comment.details
        FROM json_each(${JSON.stringify(list)}) AS page JOIN comment ON comment.id IN
          (SELECT id FROM comment WHERE postId = page.value AND deletedAt IS NULL
            ORDER BY createdAt DESC LIMIT ${PREVIEWED_COMMENTS})
        ORDER BY comment.createdAt`,
    ),
    each(sql`SELECT postId, count(*) AS count FROM comment
      WHERE postId IN ${ids} AND deletedAt IS NULL GROUP BY postId`),
    each(sql`SELECT postId, count(*) AS count FROM seen WHERE postId IN ${ids} GROUP BY postId`),
    each(sql`SELECT chainId AS postId, count(*) - 1 AS count FROM post
      WHERE chainId IN ${ids} AND deletedAt IS NULL GROUP BY chainId`),
    audienceSizes(store, rows),
  ]);
  const reactionsOf = grouped(reactions);
  const commentsOf = grouped(comments);
  const countIn = (counts: { postId: string; count: number }[]) => {
    const byPost = new Map(counts.map(({ postId, count }) => [postId, count]));
    return (postId: string) => byPost.get(postId) ?? 0;
  };
  const [commentCount, seenCount, chainCount] = [commentCounts, seenCounts, chainCounts].map(countIn);

  const detailsOf = rows.map((row): PostDetails => JSON.parse(row.details));
  const people = await peopleById(store, [
    ...rows.map(({ authorId }) => authorId),
    ...rows.flatMap(({ id }) => reactionsOf(id).slice(0, SHOWN_REACTORS)).map(({ userId }) => userId),
    ...comments.map(({ userId }) => userId),
    ...detailsOf.flatMap(({ taggedUserIds = [], friendId }) => [...taggedUserIds, friendId ?? '']),
  ]);

  return rows.map((row, index) => {
    const { taggedUserIds = [], pollOptions: _poll, place: _place, friendId, ...details } = detailsOf[index];
    const { id, authorId, audience } = row;
    const author = people.get(authorId);
    const given = reactionsOf(id);
    const own = given.find(({ userId }) => userId === viewer.id);
    const recentComments = commentsOf(id).map((comment) => toComment(comment, people, comments));
    const sheep = given.filter(({ kind }) => kind === 'sheep').reverse();
    const friend = people.get(friendId ?? '');
    const photos = isProtected(row) ? protectedPhotos(id, details) : {};
    return {
      ...details,
      ...photos,
      id,
      kind: row.kind,
      createdAt: row.createdAt,
      body: row.body,
      audience,
      authorId,
      ...(author && authorFields(author)),
      hidden: row.hidden === 1,
      isBroadcast: row.isBroadcast === 1,
      timelinePinned: row.timelinePinned === 1,
      profilePinned: row.profilePinned === 1,
      commentsDisabled: row.commentsDisabled === 1,
      editedAt: row.editedAt,
      rezembOf: row.rezembOf,
      seenCount: seenCount(id),
      publicSeenCount: isPublic(audience) ? seenCount(id) : null,
      audienceCount: audienceSize(row),
      chainCount: chainCount(id),
      reactions: countedByKind(given),
      viewerReaction: own?.kind ?? null,
      topReactors: given.slice(0, SHOWN_REACTORS).flatMap(({ userId, kind }) => {
        const reactor = people.get(userId);
        return reactor
          ? [{ name: shownName(reactor), username: reactor.username, avatarUrl: reactor.image, emoji: kind }]
          : [];
      }),
      sheepBlack: sheep.map(({ isBlack }) => isBlack === 1),
      viewerSheepBlack: own?.isBlack === 1,
      commentCount: commentCount(id),
      recentComments,
      latestComment: recentComments.at(-1) ?? null,
      taggedFriends: taggedUserIds.flatMap((userId) => {
        const tagged = people.get(userId);
        return tagged
          ? [{ id: userId, name: shownName(tagged), username: tagged.username, avatarUrl: tagged.image }]
          : [];
      }),
      ...(friend && {
        friendName: friend.name,
        friendDisplayName: friend.displayName,
        friendUsername: friend.username,
      }),
    };
  });
}

const shownName = ({ displayName, name }: Person) => displayName || name;

async function peopleById(store: Store, ids: string[]): Promise<Map<string, Person>> {
  const people = await store.all<Person>(
    sql`SELECT id, name, username, displayName, image, gender, flock, allowsRezemb, cardUsername,
        verifiedManagement, verifiedIT, verifiedInvestor, donorTier
      FROM user WHERE id IN ${anyOf([...new Set(ids)])}`,
  );
  return new Map(people.map((person) => [person.id, person]));
}

const authorFields = (author: Person) => ({
  name: author.name,
  displayName: author.displayName,
  username: author.username,
  avatarUrl: author.image,
  flock: author.flock,
  // Said in so many words: a missing answer means "no" in one place of the app and "yes" in another.
  authorAllowsRezemb: author.allowsRezemb === 1,
  authorCardUsername: author.cardUsername === 1,
  verifiedManagement: author.verifiedManagement === 1,
  verifiedIT: author.verifiedIT === 1,
  verifiedInvestor: author.verifiedInvestor === 1,
  donorTier: author.donorTier,
});

function countedByKind(reactions: ReactionRow[]): Post['reactions'] {
  const counts = new Map<ReactionKind, number>();
  for (const { kind } of reactions) counts.set(kind, (counts.get(kind) ?? 0) + 1);
  return [...counts].map(([emoji, count]) => ({ emoji, count }));
}

/** Addresses that name the post and the photo's number in place of the file. */
export function protectedPhotos(id: string, { imageUrl, extraImageUrls = [] }: PostDetails): PostDetails {
  const address = (number: number) => `/api/mobile/posts/${id}/photos/${number}`;
  if (!imageUrl) return {};
  return { imageUrl: address(0), extraImageUrls: extraImageUrls?.map((_, index) => address(index + 1)) };
}

function toComment(row: CommentRow, people: Map<string, Person>, shown: CommentRow[]): Comment {
  const { postId: _post, userId, details, ...comment } = row;
  const person = people.get(userId);
  const answered = shown.find(({ id }) => id === row.replyToCommentId);
  const answeredPerson = answered && people.get(answered.userId);
  return {
    ...JSON.parse(details),
    ...comment,
    name: person ? shownName(person) : '',
    username: person?.username,
    avatarUrl: person?.image,
    isTeamReply: person?.verifiedManagement === 1,
    replyToName: answeredPerson && shownName(answeredPerson),
  };
}
