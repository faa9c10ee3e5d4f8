import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PlaceDetail } from '@/post/postDetail';
import { zoneOf } from '@/timeline/sleep/cityZones';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { anyOf, sql } from '../base/sql';
import { signedAddress } from '../files/handOut';
import { shownName } from '../people/names';
import { distance, nearestCity } from '../places/cities';
import { namesOf } from '../places/neighbourhood';
import { isOn } from '../profiles/settings';
import { readsArabic } from '../settings/settings';
import { visibleTo } from '../timeline/access';
import { isProtected, POST_COLUMNS, type PostDetails, type PostRow, visiblePost } from '../timeline/posts';

const MOST_VISITS = 500;
const SHOWN = 12;
/** Places of one name that lie farther apart than this, in kilometres, are two places. It reaches the next squares. */
const SAME_PLACE = 1.6;

/** About a kilometre. Whoever checks in here and there would find by the counts where exactly somebody else stood. */
const inSquares = (degrees: number) => Math.round(degrees * 100) / 100;

const query = z.object({ name: z.string().min(1).max(200), postId: z.string().max(160) });

interface Hiding {
  /** Whether its author keeps their city from the viewer. */
  hidesCity: number;
}

interface Visitor extends Hiding {
  name: string;
  username: string;
  avatarUrl: string | null;
  isFriend: number;
}

type Checkin = Omit<PostRow, 'details'> & Pick<PostDetails, 'place' | 'spoiler' | 'imageUrl'> & Hiding;
type Visit = Checkin & Visitor;

/** Only what is asked for: to join two whole records takes fifty times as long, and a café has hundreds of visits. */
function opened<Row extends PostRow>({ details, ...row }: Row) {
  const { place, spoiler, imageUrl }: PostDetails = JSON.parse(details);
  return { ...row, place, spoiler, imageUrl };
}

/** Everybody has a "Home" of their own. And whoever hides their city shows a place by its name alone. */
const isOnlyNamed = ({ place, hidesCity }: Checkin) => !!place?.presetKey || hidesCity === 1;

function isSamePlace(one: Checkin, other: Checkin): boolean {
  // What others did at the same place would tell where it is.
  if (isOnlyNamed(one) || isOnlyNamed(other)) return one.authorId === other.authorId;
  const [here, there] = [one.place ?? {}, other.place ?? {}];
  if (here.lat === undefined || here.lng === undefined) return true;
  if (there.lat === undefined || there.lng === undefined) return true;
  const [lat, lng, toLat, toLng] = [here.lat, here.lng, there.lat, there.lng].map(inSquares);
  return distance(lat, lng, toLat, toLng) <= SAME_PLACE;
}

function cityNear({ place: { lat, lng } = {} }: Checkin, inArabic = false): string | undefined {
  return lat === undefined || lng === undefined ? undefined : nearestCity(lat, lng, inArabic);
}

/** The position of a check-in may be where its author stood, so only its name and city leave the server. */
function whereIs(name: string, shown: Checkin, arabic: boolean): PlaceDetail['place'] {
  if (isOnlyNamed(shown)) return { name };
  const address = cityNear(shown, arabic);
  const search = encodeURIComponent([name, address].filter(Boolean).join(', '));
  return { name, address, googleMapsUrl: `https://www.google.com/maps/search/?api=1&query=${search}` };
}

/** Each visitor's visits, the most frequent visitor first. */
function byVisitor(visits: Visit[]): Visit[][] {
  const groups = new Map<string, Visit[]>();
  for (const visit of visits) groups.set(visit.authorId, [...(groups.get(visit.authorId) ?? []), visit]);
  return [...groups.values()].sort((one, other) => other.length - one.length);
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  // A place is known only by the check-ins that the viewer may see.
  app.get('/api/mobile/place-detail', async (request): Promise<PlaceDetail> => {
    const { viewer } = request;
    const { name, postId } = read(query, request.query);
    const post = await visiblePost(store, viewer, postId);
    const hidesCity = sql`(post.authorId != ${viewer.id} AND ${isOn(sql`post.authorId`, 'hideCity')}) AS hidesCity`;
    const author = await store.get<Hiding>(sql`SELECT ${hidesCity} FROM post WHERE id = ${postId}`);
    const shown = opened({ ...post, ...author! });
    // A circle checks in at hundreds of places called "Home", among which an old visit would not be found.
    const byWhom = isOnlyNamed(shown) ? sql`post.authorId = ${shown.authorId}` : sql`1`;
    const rows = await store.all<PostRow & Visitor>(sql`SELECT ${POST_COLUMNS}, username, image AS avatarUrl,
        ${shownName} AS name, ${hidesCity},
        EXISTS (SELECT 1 FROM friendship WHERE userId = ${viewer.id} AND friendId = post.authorId) AS isFriend
      FROM post JOIN user ON user.id = post.authorId
      WHERE json_extract(details, '$.locationIsCheckin') = 1
        AND json_extract(details, '$.location') IN ${anyOf(namesOf(name))} AND ${byWhom} AND ${visibleTo(viewer)}
      ORDER BY post.createdAt DESC LIMIT ${MOST_VISITS}`);
    const visits = rows.map(opened).filter((visit) => isSamePlace(shown, visit));
    const visitors = byVisitor(visits);
    const [mostFrequent = []] = visitors;
    const arabic = await readsArabic(store, viewer);
    const dates = new Intl.DateTimeFormat(arabic ? 'ar-u-ca-gregory' : 'en-GB', {
      day: 'numeric',
      month: 'short',
      year: 'numeric',
      timeZone: zoneOf(cityNear(shown) ?? viewer.homeCity ?? ''),
    });
    const unveiled = visits.filter(({ spoiler }) => !spoiler);

    return {
      place: whereIs(name, shown, arabic),
      viewerVisited: visits.some(({ authorId }) => authorId === viewer.id),
      visitCount: visits.length,
      regular:
        mostFrequent.length > 1 ? { name: mostFrequent[0].name, visitCount: mostFrequent.length } : undefined,
      friendsVisited: visitors.flatMap(([visit]) => (visit.isFriend ? [{ name: visit.name }] : [])),
      photos: unveiled
        .flatMap((visit) => (visit.imageUrl && !isProtected(visit) ? [{ visit, url: visit.imageUrl }] : []))
        .slice(0, SHOWN)
        .map(({ visit, url }) => ({
          id: visit.id,
          url: signedAddress(house, viewer.id, url),
          postId: visit.id,
          isAnonymous: false,
          authorName: visit.name,
          username: visit.username,
          dateLabel: dates.format(new Date(visit.createdAt)),
        })),
      reviews: unveiled
        .filter(({ isFriend, body }) => isFriend && body)
        .slice(0, SHOWN)
        .map(({ id, name, avatarUrl, body }) => ({ postId: id, authorName: name, avatarUrl, body })),
    };
  });
}
