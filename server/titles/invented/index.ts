/** A catalogue in which everything is made up. What is new in it lay around the day on which the server first started. */
import { DAY, utcDay } from '@/core/time/dates';
import type { TitleKind } from '@/watching/title/titleDocument';
import { clock } from '../../base/clock';
import { fits } from '../../timeline/searchText';
import type { SceneName } from '../art/scenes';
import { between, chance } from '../chance';
import type { Catalogue, Genre, Release, Title } from '../title';
import { castOf, episodesOf, offersOf } from './details';
import { FILMS } from './films';
import { SHOWS } from './shows';

export interface InventedTitle extends Title {
  otherName: string;
  scene: SceneName;
}

const GENRES: Genre[] = [
  ...['Action', 'Adventure', 'Animation', 'Comedy', 'Crime', 'Documentary', 'Drama'],
  ...['Family', 'Fantasy', 'History', 'Horror', 'Mystery', 'Romance', 'Science Fiction', 'Thriller'],
].map((name, index) => ({ id: index + 1, name }));

/** The days that the catalogue is drawn for, as the starts of days in UTC. */
interface Days {
  /** On which the server first started: something had just come out then, or was about to. */
  first: number;
  today: number;
}

/** The calendar can be turned to the year after next. */
const lastListed = (today: number) => Date.UTC(new Date(today).getUTCFullYear() + 3, 0);

/** A show that is on the air comes back about once a year, each at its own pace, so that no month stays empty. */
function seasonsOnAir(id: string, newest: number, today: number): number[] {
  const pause = (270 + (Number(id) % 10) * 20) * DAY;
  return Array.from(
    { length: Math.ceil((lastListed(today) - newest) / pause) },
    (_, index) => newest + index * pause,
  );
}

function titleFrom(kind: TitleKind, line: string, { first, today }: Days): InventedTitle {
  const [id, title, otherName, when, genres, scene, overview, size, onAir] = line.split(' | ');
  const random = chance(Number(id));
  const language = /\p{Script=Arabic}/u.test(title) ? 'ar' : 'en';
  const dayOfYear = between(5, 150, random);
  const fromFirstDay = (days: string) => first + Number(days) * DAY;
  const yearsLater = (years: number) => Date.UTC(Number(when) + years, 0, dayOfYear);
  const released = /^[+-]/.test(when) ? fromFirstDay(when) : yearsLater(0);
  const isOut = released <= today;
  const episodeLength = /Comedy|Animation/.test(genres) ? 24 : 48;
  const facts = {
    id,
    cast: castOf(id, language, random),
    runtime: kind === 'movie' ? between(84, 138, random) : episodeLength,
    rating: isOut ? between(64, 91, random) / 10 : 0,
  };
  const [seasons, length] = size ? size.split('×').map(Number) : [0, 0];
  const past = Array.from({ length: onAir ? seasons - 1 : seasons }, (_, index) => yearsLater(index));
  const starts = onAir ? [...past, ...seasonsOnAir(id, fromFirstDay(onAir), today)] : past;
  return {
    ...facts,
    kind,
    title,
    otherName,
    overview,
    scene: scene as SceneName,
    year: utcDay(released).slice(0, 4),
    releaseDate: utcDay(released),
    genres: genres.split(', ').flatMap((name) => GENRES.filter((genre) => genre.name === name)),
    posterPath: `/${id}.webp`,
    backdropPath: `/${id}-0.webp`,
    episodes: episodesOf(facts, { starts, length }, language, random),
    // By a lot of their own: another season must not move a show to another service.
    offers: isOut ? offersOf(chance(-Number(id))) : {},
  };
}

function inventedOn(days: Days) {
  const titlesFrom = (kind: TitleKind, table: string) =>
    table
      .trim()
      .split('\n')
      .map((line) => titleFrom(kind, line, days));
  const titles = [...titlesFrom('movie', FILMS), ...titlesFrom('show', SHOWS)].sort(
    (one, other) => other.rating - one.rating,
  );
  const releases = titles
    .flatMap((title): Release[] =>
      title.kind === 'movie'
        ? [{ date: title.releaseDate, title }]
        : title.episodes.map((episode) => ({ date: episode.airDate, title, episode })),
    )
    .sort((one, other) => Date.parse(one.date) - Date.parse(other.date));
  // Here no film shares its id with a show.
  return { days, titles, releases, byId: new Map(titles.map((title) => [title.id, title])) };
}

const today = () => Math.floor(clock.now() / DAY) * DAY;

let drawn = inventedOn({ first: today(), today: today() });

/** The catalogue as it stands today. */
function current() {
  if (drawn.days.today !== today()) drawn = inventedOn({ ...drawn.days, today: today() });
  return drawn;
}

/** Counts from another first day than that of this start. */
export function countFrom(day: string): void {
  const first = Date.parse(day);
  if (first !== drawn.days.first) drawn = inventedOn({ first, today: today() });
}

export const inventedTitle = (id: string): InventedTitle | undefined => current().byId.get(id);

export const invented: Catalogue = {
  find(kind, id) {
    const title = inventedTitle(id);
    return title?.kind === kind ? title : undefined;
  },
  search: ({ text, kind, genre, year = '', country }) =>
    current().titles.filter(
      (title) =>
        (!kind || title.kind === kind) &&
        (!genre || title.genres.some(({ name }) => name === genre)) &&
        title.year.startsWith(year) &&
        (!country || Object.hasOwn(title.offers, country)) &&
        (!text || fits(text, title.title, title.otherName)),
    ),
  genres: () => GENRES,
  releases: (month) => current().releases.filter(({ date }) => date.startsWith(month)),
};
