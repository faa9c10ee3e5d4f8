import { localDay, utcDay, zoneDay } from '@/core/time/dates';
import { zoneOf } from '@/timeline/sleep/cityZones';
import type { TitleKind, TitleStatus } from '@/watching/title/titleDocument';
import { clock, DAY, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { catalogue } from '../titles/catalogue';
import type { Episode, Title } from '../titles/title';

/**
 * `viewing` is the one record of what people have watched: a row for each time that somebody saw an episode or a
 * film. Its `day` is the date that it was where they lived then; where none is kept, it is that of their present home.
 * `watchTime` is its sum for each person, which the database keeps by itself, so that a leaderboard need not read
 * everybody's rows. `tracking` holds what a person has said about a title.
 */
export const tables = `
  CREATE TABLE viewing (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    titleId TEXT NOT NULL,
    round INTEGER NOT NULL,
    episodeId INTEGER NOT NULL,
    minutes INTEGER NOT NULL,
    watchedAt TEXT NOT NULL,
    day TEXT,
    PRIMARY KEY (userId, kind, titleId, round, episodeId)
  ) WITHOUT ROWID;
  CREATE INDEX viewingByTime ON viewing (userId, watchedAt, minutes);

  CREATE TABLE watchTime (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    minutes INTEGER NOT NULL
  ) WITHOUT ROWID;
  CREATE TRIGGER viewingAdded AFTER INSERT ON viewing BEGIN
    INSERT INTO watchTime (userId, minutes) VALUES (NEW.userId, NEW.minutes)
      ON CONFLICT DO UPDATE SET minutes = minutes + NEW.minutes;
  END;
  CREATE TRIGGER viewingRemoved AFTER DELETE ON viewing BEGIN
    UPDATE watchTime SET minutes = minutes - OLD.minutes WHERE userId = OLD.userId;
  END;

  CREATE TABLE tracking (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    kind TEXT NOT NULL,
    titleId TEXT NOT NULL,
    status TEXT,
    statusAt TEXT,
    finishedAt TEXT,
    favoritedAt TEXT,
    rating INTEGER,
    source TEXT,
    autoMark INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (userId, kind, titleId)
  ) WITHOUT ROWID;

  CREATE INDEX postAboutShow ON post (json_extract(details, '$.showId'), createdAt)
    WHERE json_extract(details, '$.showId') IS NOT NULL;
  CREATE INDEX postPlayed ON post (authorId, createdAt) WHERE json_extract(details, '$.playSessionMinutes') > 0;
`;

/** In minutes. On a day with more somebody has entered what they saw long ago. */
export const MOST_A_DAY = DAY / MINUTE;

/** Stands for the episode in a viewing of a film. */
export const WHOLE_FILM = 0;

export interface Tracking {
  status: TitleStatus | null;
  /** When the status was last chosen or something was watched. */
  statusAt: string | null;
  /**
   * When they said that they have seen it all, unless they have watched something of it since. Of a show that they are
   * watching: that they had seen it all until marks were taken back.
   */
  finishedAt: string | null;
  favoritedAt: string | null;
  rating: number | null;
  source: string | null;
  autoMark: number;
}

export const UNTRACKED: Tracking = {
  status: null,
  statusAt: null,
  finishedAt: null,
  favoritedAt: null,
  rating: null,
  source: null,
  autoMark: 0,
};

/** A title as it stands with one person. */
export interface Shelved extends Tracking {
  title: Title;
  /** The ids of the watched episodes. */
  seen: Set<number>;
}

type Row = Tracking & { kind: TitleKind; titleId: string; seen: string };

const SHELF = sql`SELECT kind, titleId, status, statusAt, finishedAt, favoritedAt, rating, source, autoMark,
    (SELECT json_group_array(episodeId) FROM viewing
      WHERE (userId, kind, titleId, round) = (tracking.userId, tracking.kind, tracking.titleId, 1)) AS seen
  FROM tracking`;

const shelved = ({ kind: _kind, titleId: _id, seen, ...tracking }: Row, title: Title): Shelved => ({
  ...tracking,
  title,
  seen: new Set(JSON.parse(seen)),
});

/** The rows of one person and one title, as a condition. */
export const about = (userId: string, { kind, id }: Title) =>
  sql`userId = ${userId} AND kind = ${kind} AND titleId = ${id}`;

/** Every title that a person has touched, the latest first. */
export async function shelfOf(store: Store, userId: string): Promise<Shelved[]> {
  const rows = await store.all<Row>(sql`${SHELF} WHERE userId = ${userId} ORDER BY statusAt DESC`);
  return rows.flatMap((row) => {
    const title = catalogue.find(row.kind, row.titleId);
    return title ? [shelved(row, title)] : [];
  });
}

export async function standingOf(store: Store, userId: string, title: Title): Promise<Shelved> {
  const row = await store.get<Row>(sql`${SHELF} WHERE ${about(userId, title)}`);
  return row ? shelved(row, title) : { ...UNTRACKED, title, seen: new Set() };
}

/**
 * The date where a person lives, which moves with their phone. Many have never told where that is: then it is their phone's,
 * or else the server's own. What comes out on a date is out once it has come there.
 */
export function dayAtHome(
  { homeCity, behindUtc }: Pick<Viewer, 'homeCity' | 'behindUtc'>,
  time = clock.now(),
): string {
  const zone = zoneOf(homeCity ?? '');
  if (zone) return zoneDay(time, zone);
  return behindUtc === undefined ? localDay(time) : utcDay(time - behindUtc);
}

/** Only these can be listed and marked; the rest are in the calendar. */
export const airedEpisodes = ({ episodes }: Title, today: string): Episode[] =>
  episodes.filter(({ airDate }) => airDate <= today);

export const isOut = ({ releaseDate }: Title, today: string) => releaseDate <= today;

export const hasEnded = (show: Title, today: string) =>
  airedEpisodes(show, today).length === show.episodes.length;

/** The one after the last that was watched: many first mark a show in the middle. What was left out comes last. */
export function nextEpisode(
  { title, seen }: Pick<Shelved, 'title' | 'seen'>,
  today: string,
): Episode | undefined {
  const aired = airedEpisodes(title, today);
  const last = aired.findLastIndex(({ id }) => seen.has(id));
  return aired[last + 1] ?? aired.find(({ id }) => !seen.has(id));
}

export const isFinished = ({ status }: Tracking) => status === 'completed' || status === 'watched';
