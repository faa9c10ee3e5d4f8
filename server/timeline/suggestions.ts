/*
 * Answers the composer while somebody types: what a post can be about, the cast of a title, and
 * the friends to tag or mention. Songs, games and titles are searched in lists on the server,
 * friends in the database by way of the viewer's own friendships. The candidates carry the ids
 * that a post later sends back as its `trackId` or `targetId`.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { ListedPerson } from '@/media/friendChoice';
import { originOf } from '../base/gate';
import type { House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { artworkPath } from '../outside/artwork';
import { GAMES } from '../outside/games';
import { findSongs } from '../outside/songs';
import { shownName } from '../people/names';
import { isAround } from '../profiles/settings';
import { catalogue } from '../titles/catalogue';
import { fits } from './searchText';

/** What the composer offers while somebody types: titles, songs, games, characters and friends. */

const asked = z.object({
  kind: z.enum(['watching', 'listening', 'playing', 'quote']),
  source: z.enum(['show', 'movie']).optional().catch(undefined),
  q: z.string().max(200).default(''),
});

const typed = asked.pick({ q: true });

const SONGS_SHOWN = 12;
const TITLES_SHOWN = 20;

/**
 * The type is passed in by the caller, as the rows of games are not asked for one. `id` goes out
 * as `targetId`, by which `findTarget` finds the title again once the post is sent.
 */
function candidate(targetType: string, { id, title, year, posterPath }: (typeof GAMES)[number]) {
  return { targetType, targetId: id, title, year, posterPath };
}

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
    if (kind === 'playing') {
      return GAMES.filter(({ title }) => fits(q, title)).map((game) => candidate('game', game));
    }
    // `source` narrows the search for watching alone; a quote may come from a film or a show. An
    // unknown `source` was already turned into undefined in `asked`, so it does not fail the
    // request.
    return catalogue
      .search({ text: q, kind: kind === 'watching' ? source : undefined })
      .slice(0, TITLES_SHOWN)
      .map((title) => candidate(title.kind, title));
  });

  app.get<{ Querystring: { type?: string; id?: string } }>('/api/mobile/compose/cast', async (request) => {
    const { type, id = '' } = request.query;
    // Any type but 'show' is read as a film, and an unknown title has an empty cast instead of an
    // error.
    return catalogue.find(type === 'show' ? 'show' : 'movie', id)?.cast ?? [];
  });

  app.get('/api/mobile/compose/friends', async (request) => {
    const { id } = request.viewer;
    return store.all<ListedPerson>(sql`SELECT user.id, displayName, name, username, image AS avatarUrl
      FROM friendship JOIN user ON user.id = friendId WHERE userId = ${id} AND ${isAround}
      ORDER BY ${shownName} COLLATE NOCASE`);
  });

  app.get('/api/mobile/compose/mentions', async (request) => {
    const { id } = request.viewer;
    // Lowercased because the comparison below is exact. It uses `substr` and not LIKE, so a typed
    // '_' or '%' stands for itself. With nothing typed, the empty beginning fits everybody, and
    // the first 8 friends by username come back.
    const start = read(typed, request.query).q.toLowerCase();
    return store.all(sql`SELECT user.id, name, coalesce(displayName, '') AS displayName, username
      FROM friendship JOIN user ON user.id = friendId
      WHERE userId = ${id} AND ${isAround} AND (substr(username, 1, length(${start})) = ${start}
        OR substr(searchName, 1, length(${start})) = ${start})
      ORDER BY username LIMIT 8`);
  });
}
