/*
 * Shapes a Person into what the app shows: the full profile, the short preview, the account
 * details and pages of posts. The person arrives already read for this viewer, and isWithheld,
 * isBlocked, restricted and canSee decide how much is told, from a bare mark that something is
 * obscured up to the private fields. identityOf and appearing build the parts that several answers
 * share, so a field added there reaches more than one of them. Posts and their count pass through
 * visibleTo, so two viewers may get different ones.
 */
import { counted } from '@/design/sentence';
import { accountAge, vagueBirthDate } from '@/profile/birthday';
import type {
  AccountInfo,
  Appearing,
  Identity,
  Profile,
  ProfilePosts,
  ProfilePreview,
} from '@/profile/profile';
import { WRITTEN_KINDS } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { isBehind, pageOf } from '../base/paging';
import { notFound } from '../base/refusal';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { localDate } from '../places/cities';
import { readsArabic } from '../settings/settings';
import { visibleTo } from '../timeline/access';
import { markSeen } from '../timeline/feed';
import { IS_LISTED } from '../timeline/joining';
import { sleepOf } from '../timeline/moments';
import { POST_COLUMNS, type PostRow } from '../timeline/posts';
import { toPosts } from '../timeline/postView';
import { memorialOf } from './memorial';
import type { Person } from './person';
import { isOn } from './settings';

const PAGE = 20;
/**
 * Pinned posts come on top of PAGE, so a first page holds up to 25.
 */
const PINNED = 5;

/** Stands for the year of those who hide their age. */
const NO_YEAR = '2000';

export function identityOf(person: Person): Identity {
  const given: string[] = JSON.parse(person.seals ?? '[]');
  // The keys are the names of the seals, in the order they are shown, and any truthy value grants
  // one; for figure it is enough to have a friend code. With verifiedIT 1, a friend code,
  // "godmother" among the given seals and the wand style, the seals are it, figure,
  // godmother-wand.
  const held = {
    team: person.verifiedManagement,
    it: person.verifiedIT,
    investor: person.verifiedInvestor,
    prime: person.isPrime,
    figure: person.friendCode,
  };
  const hasWand = person.settings.godmotherStyle === 'wand';
  return {
    name: person.name,
    username: person.username,
    avatarUrl: person.image,
    seals: [
      ...Object.entries(held).flatMap(([seal, isHeld]) => (isHeld ? seal : [])),
      ...given.map((seal) => (seal === 'godmother' && hasWand ? 'godmother-wand' : seal)),
    ],
    verifiedManagement: person.verifiedManagement === 1,
    verifiedIT: person.verifiedIT === 1,
    verifiedInvestor: person.verifiedInvestor === 1,
    verifiedTester: given.includes('tester'),
  };
}

/**
 * Only the one who did the blocking is offered to undo it.
 */
const withheld = (person: Person): Appearing => ({ obscured: true, canUnblock: person.blockedByMe === 1 });

async function appearing(store: Store, viewer: Viewer, person: Person): Promise<Appearing> {
  const { id, statusText, statusMood, statusUntil, takesFollowers } = person;
  const counts = await store.get<{ followers: number; postCount: number }>(sql`SELECT
    (SELECT count(*) FROM follow WHERE followedId = ${id}) AS followers,
    (SELECT count(*) FROM post WHERE authorId = ${id} AND kind IN ${anyOf([...WRITTEN_KINDS])} AND hidden = 0
      AND ${visibleTo(viewer)}) AS postCount`);
  // A status without an end stands until it is replaced. One that has run out stays in the row and
  // is merely left out here.
  const hasStatus =
    person.canSee && !person.memorial && (!statusUntil || Date.parse(statusUntil) > clock.latest());
  // requestId prefers the request that came from the person over the viewer's own. These are the
  // ids that accept, decline and cancel compare with. Followers are left undefined, not zero, for
  // somebody who takes none.
  return {
    ...identityOf(person),
    ...(hasStatus && { statusText, statusMood }),
    coverUrl: person.coverUrl,
    isOwn: person.isOwn,
    isBroadcast: person.isBroadcast === 1,
    friendStatus: person.friendStatus,
    requestId: person.theirRequest ?? person.myRequest ?? undefined,
    allowFriendRequests: person.takesRequests,
    requiresFriendCode: person.friendCode !== null,
    followEnabled: takesFollowers,
    isFollowing: person.isFollowed === 1,
    followers: takesFollowers ? counts?.followers : undefined,
    postCount: counts?.postCount,
  };
}

/** Only their sleep post tells that somebody sleeps. */
async function isKnownAsleep(store: Store, viewer: Viewer, id: string): Promise<boolean> {
  // Two conditions must hold: a sleep is found, and the viewer may see its post. Whoever may not
  // see it gets the same false as for somebody awake.
  const { sleep } = await sleepOf(store, id);
  if (!sleep) return false;
  return !!(await store.get(sql`SELECT 1 FROM post WHERE id = ${sleep.id} AND ${visibleTo(viewer)}`));
}

/** The day itself is told to friends, and only once it has come. */
function birthDateFor(viewer: Viewer, { birthDate, isOwn, settings }: Person): string | null {
  if (isOwn || !birthDate) return birthDate;
  // What day it is depends on where the viewer is, the city they travel in coming before their
  // home.
  const vague = vagueBirthDate(birthDate, localDate(viewer.travelCity ?? viewer.homeCity));
  // Everything after the four digits of the year is kept and NO_YEAR is put in front, so month and
  // day stay as vague as they were.
  return settings.hideAge ? NO_YEAR + vague.slice(4) : vague;
}

/** Named one by one: a new setting must not reach other people by itself. */
async function privateFields(store: Store, viewer: Viewer, person: Person): Promise<Partial<Profile>> {
  // profileOf calls this only when canSee holds; nothing in here checks it again. For a memorial,
  // asleep is false without a query.
  const { settings } = person;
  return {
    ...interestsOf(person),
    asleep: !person.memorial && (await isKnownAsleep(store, viewer, person.id)),
    birthDate: birthDateFor(viewer, person),
    hideAge: settings.hideAge,
    bio: settings.bio,
    flair: settings.flair,
    flairColor: settings.flairColor,
    hogwartsHouse: settings.hogwartsHouse,
    favoriteShow: settings.favoriteShow,
    favoriteMovie: settings.favoriteMovie,
    favoriteCharacter: settings.favoriteCharacter,
    favoriteCharacterMedia: settings.favoriteCharacterMedia,
    showWatchingButton: settings.showWatchingButton,
    showStatsButton: settings.showStatsButton,
  };
}

const interestsOf = ({ settings: { soccerTeams, nbaTeams, consoles } }: Person) => ({
  soccerTeams,
  nbaTeams,
  consoles,
});

export async function profileOf(store: Store, viewer: Viewer, person: Person): Promise<Profile> {
  const { id, canSee } = person;
  // Comes before the queries, so neither counts nor names go out for a withheld person.
  if (person.isWithheld) return { id, ...withheld(person) };
  // One query for four numbers. alert and alertsOn are truth values that arrive as 1 or 0, hence
  // the comparisons below. alertsOn reads the viewer's own switch, not the person's.
  const counts = await store.get<Record<'following' | 'circles' | 'alert' | 'alertsOn', number>>(sql`SELECT
    (SELECT count(*) FROM follow WHERE userId = ${id}) AS following,
    (SELECT count(*) FROM friendship WHERE friendId = ${id} AND innerCircle = 1) AS circles,
    EXISTS (SELECT 1 FROM postAlert WHERE authorId = ${id} AND userId = ${viewer.id}) AS alert,
    ${isOn(sql`${viewer.id}`, 'postAlerts')} AS alertsOn`);
  // The number of circles is told only to those who can see the profile, while the list behind it
  // is open to the owner alone.
  return {
    id,
    ...(await appearing(store, viewer, person)),
    ...(canSee && { ...(await privateFields(store, viewer, person)), innerCircleFlexCount: counts?.circles }),
    canSee,
    joinedAt: person.createdAt,
    donorTier: person.donorTier,
    following: person.takesFollowers ? counts?.following : undefined,
    innerCircleListOpen: person.isOwn,
    memorial: await memorialOf(store, viewer, person),
    postAlert: counts?.alert === 1,
    postAlertsEnabled: counts?.alertsOn === 1,
  };
}

/**
 * The words for one and two already say the number, so ageInWords puts no figure before them.
 */
const ARABIC_SPANS: Record<string, [one: string, two: string, few: string, many: string]> = {
  Day: ['يوم', 'يومين', 'أيام', 'يوم'],
  Month: ['شهر', 'شهرين', 'أشهر', 'شهر'],
  Year: ['سنة', 'سنتين', 'سنوات', 'سنة'],
};

/**
 * Without an age from accountAge it falls back to 0, which reads as new. ['3', 'Months'] becomes
 * "3 months" in English; in Arabic the word stands alone up to 2 and follows the figure from 3 on.
 */
function ageInWords(joinedAt: string, arabic: boolean): string {
  const [number, unit] = accountAge(joinedAt, clock.now()) ?? ['0', 'Days'];
  const count = Number(number);
  if (count === 0) return arabic ? 'جديد' : 'New';
  if (!arabic) return `${count} ${unit.toLowerCase()}`;
  // The closing s is cut so that both "Month" and "Months" find their entry. A unit missing from
  // ARABIC_SPANS would make the spread throw.
  const span = counted(count, ...ARABIC_SPANS[unit.replace(/s$/, '')]);
  return count <= 2 ? span : `${count} ${span}`;
}

export async function previewOf(store: Store, viewer: Viewer, person: Person): Promise<ProfilePreview> {
  const { id: userId, name, username, friendsSince } = person;
  // Asks for isBlocked rather than isWithheld, because a restricted account is still named here,
  // as unavailable. The block has to be checked first, or the name would reach somebody who is
  // blocked.
  if (person.isBlocked) return { userId, ...withheld(person) };
  if (person.restricted) {
    return {
      userId,
      name,
      username,
      accountUnavailable: true,
      friendStatus: 'none',
      allowFriendRequests: false,
    };
  }
  // Counts the friends that both have: with A, B and C on one side and B, C and D on the other it
  // is 2. On one's own profile that would count one's own friends, so the number is left out
  // there.
  const common = await store.get<{ count: number }>(sql`SELECT count(*) AS count
    FROM friendship AS mine JOIN friendship AS theirs ON theirs.userId = ${userId} AND theirs.friendId = mine.friendId
    WHERE mine.userId = ${viewer.id}`);
  const pair = anyOf([viewer.id, userId]);
  // The last friendship that ended, whichever of the two ended it. It is shown only while
  // friendsSince is empty.
  const ended = await store.get<{ startedAt: string; endedAt: string }>(sql`SELECT startedAt, endedAt
    FROM pastFriendship WHERE endedById IN ${pair} AND friendId IN ${pair} ORDER BY endedAt DESC LIMIT 1`);
  return {
    userId,
    ...(await appearing(store, viewer, person)),
    mourned: !!person.memorial,
    accountAge: ageInWords(person.createdAt, await readsArabic(store, viewer)),
    mutualFriends: person.isOwn || person.isBroadcast ? undefined : common?.count,
    friendshipHistory: friendsSince ? { startedAt: friendsSince } : ended,
    viewerIsAdmin: viewer.isAdmin,
  };
}

export function accountInfoOf(person: Person): AccountInfo {
  // A private profile still gives its identity and joining date here; only the interests need
  // canSee.
  if (person.isWithheld) throw notFound('This profile is not available.');
  return {
    info: { ...identityOf(person), ...(person.canSee && interestsOf(person)), joinedAt: person.createdAt },
  };
}

/** A page of a person's posts, those pinned on top of the first. */
export async function postsOf(
  house: House,
  viewer: Viewer,
  person: Person,
  cursor?: string,
): Promise<ProfilePosts> {
  // A private profile looks the same here as one without posts; the profile's canSee tells them
  // apart.
  if (!person.canSee) return { posts: [], nextCursor: null };
  const { store } = house;
  // The start of both queries, so that pinned and ordinary posts obey the same rules. Of a chain,
  // only the post whose id is the chain's own is taken.
  const theirs = sql`SELECT ${POST_COLUMNS} FROM post
    WHERE post.authorId = ${person.id} AND post.id = post.chainId AND ${IS_LISTED} AND ${visibleTo(viewer)}`;
  // Read on later pages too, though shown only on the first: the next query leaves these ids out,
  // or they would turn up again at their place in time. A sixth pinned post is not among them and
  // stays in the ordinary order.
  const pinned = await store.all<PostRow>(
    sql`${theirs} AND post.profilePinned = 1 ORDER BY post.createdAt DESC LIMIT ${PINNED}`,
  );
  // Asks for 21 rows to learn whether another page follows the 20. The id settles the order of
  // posts with the same time, and isBehind is given the same two columns, so that the cursor and
  // the order agree.
  const found = await store.all<PostRow>(sql`${theirs} AND post.id NOT IN ${anyOf(pinned.map(({ id }) => id))}
    AND ${isBehind(cursor, sql`post.createdAt`, sql`post.id`)}
    ORDER BY post.createdAt DESC, post.id DESC LIMIT ${PAGE + 1}`);
  const page = pageOf(found, PAGE, ({ createdAt }) => createdAt);
  const rows = [...(cursor ? [] : pinned), ...page.rows];
  // Marks just the rows handed out as seen, pinned ones included. If either of the two fails, the
  // whole answer fails.
  const [posts] = await Promise.all([toPosts(house, viewer, rows), markSeen(store, viewer, rows)]);
  return { posts, nextCursor: page.nextCursor };
}
