import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { FriendChoice } from '@/media/friendChoice';
import { originOf } from '../base/gate';
import type { House } from '../base/house';
import { notFound, read } from '../base/refusal';
import { sql } from '../base/sql';
import { findSongs } from '../outside/songs';
import { artworkPath, GAMES, MOVIES, posterPath, SHOWS, type Title } from '../titles/catalogue';
import { fits } from './searchText';

/** What the composer offers while somebody types: titles, songs, games, characters and friends. */

const asked = z.object({
  kind: z.enum(['watching', 'listening', 'playing', 'quote']),
  source: z.enum(['show', 'movie']).optional().catch(undefined),
  q: z.string().max(200).default(''),
});

const typed = asked.pick({ q: true });

const SONGS_SHOWN = 12;

const shelves = { movie: MOVIES, show: SHOWS };

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/mobile/compose/candidates', async (request) => {
    const { kind, source, q } = read(asked, request.query);
    if (kind === 'listening') {
      // Songs carry the full address of their artwork; titles only a path at the film picture service.
      const origin = originOf(request);
      return findSongs(q)
        .slice(0, SONGS_SHOWN)
        .map(({ id, title, artist }) => ({
          targetType: 'track',
          trackId: id,
          title,
          artist,
          posterPath: origin + artworkPath('songs', id),
        }));
    }
    const candidate = (targetType: string) => (title: { id: string; title: string; year: string }) => ({
      targetType,
      targetId: title.id,
      title: title.title,
      year: title.year,
      posterPath: posterPath(title.id),
    });
    if (kind === 'playing') return GAMES.filter(({ title }) => fits(q, title)).map(candidate('game'));
    const sources = kind === 'watching' && source ? [source] : (['show', 'movie'] as const);
    return sources.flatMap((each) =>
      (shelves[each] as Title[]).filter(({ title, titleAr }) => fits(q, title, titleAr)).map(candidate(each)),
    );
  });

  app.get<{ Querystring: { type?: string; id?: string } }>('/api/mobile/compose/cast', async (request) => {
    const { type, id } = request.query;
    const shelf: Title[] = type === 'show' ? SHOWS : MOVIES;
    return shelf.find((title) => title.id === id)?.cast ?? [];
  });

  app.get<{ Params: { id: string } }>('/api/mobile/titles/show/:id', async (request) => {
    const title = SHOWS.find(({ id }) => id === request.params.id);
    if (!title) throw notFound('We could not find this show.');
    return { title };
  });

  app.get('/api/mobile/compose/friends', async (request) => {
    const { id } = request.viewer;
    return store.all<FriendChoice>(sql`SELECT user.id, displayName, name, username, image AS avatarUrl
      FROM friendship JOIN user ON user.id = friendId WHERE userId = ${id}
      ORDER BY coalesce(displayName, name) COLLATE NOCASE`);
  });

  app.get('/api/mobile/compose/mentions', async (request) => {
    const { id } = request.viewer;
    const start = read(typed, request.query).q.toLowerCase();
    return store.all(sql`SELECT user.id, name, coalesce(displayName, '') AS displayName, username
      FROM friendship JOIN user ON user.id = friendId
      WHERE userId = ${id} AND (substr(username, 1, length(${start})) = ${start}
        OR substr(lower(displayName), 1, length(${start})) = ${start})
      ORDER BY username LIMIT 8`);
  });
}
