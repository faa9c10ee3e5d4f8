/*
 * Answers searches for songs, books and GIFs from lists in memory, serves the GIF files, and
 * resolves shared links. Each search reads its input through a schema, filters a list and shapes
 * the matches as the app expects them. Addresses in the answers begin with the origin of the
 * request, so they work under whichever name the phone reached the server.
 */
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { SharedLink } from '@/composer/share/shareTypes';
import { originOf, PUBLIC } from '../base/gate';
import type { Area } from '../base/house';
import { notFound, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { serveFolder } from '../base/web';
import { DEMO_PICTURES } from '../files/files';
import { fits } from '../timeline/searchText';
import { artworkPath } from './artwork';
import { BOOKS, type Book } from './books';
import { findGifs } from './gifs';
import { resolveShared } from './sharedLinks';
import { findSongs } from './songs';

/**
 * Stand-ins for services that the app calls on the open internet, in the form in which they answer:
 * songs, books and GIFs.
 */

const words = z.string().max(300).default('');
/**
 * A missing `q` is read as an empty text and not refused.
 */
const search = z.object({ q: words });
const songSearch = z.object({ term: words });
const link = schemaOf<SharedLink>()(
  z.object({ url: z.string().max(2048).optional(), text: z.string().max(4000).optional() }),
);

/**
 * The list keeps authors as one text and the year as a number, while the answer has an array and a
 * string. Both picture sizes point to the same file.
 */
function volume({ id, title, authors, year, pages }: Book, origin: string) {
  const thumbnail = origin + artworkPath('books', id);
  const imageLinks = { thumbnail, smallThumbnail: thumbnail };
  return {
    id,
    volumeInfo: { title, authors: [authors], publishedDate: String(year), pageCount: pages, imageLinks },
  };
}

function routes(app: FastifyInstance) {
  // The addresses that `findGifs` builds, such as `/gifs/fox.gif`, are answered from this folder.
  serveFolder(app, '/gifs/', path.join(DEMO_PICTURES, 'gifs'));

  app.get('/search', PUBLIC, async (request) => ({
    results: findSongs(read(songSearch, request.query).term).map(({ title, artist }) => ({
      trackName: title,
      artistName: artist,
      previewUrl: `${originOf(request)}/uploads/demo/clips/hum.m4a`,
    })),
  }));

  app.get('/books/v1/volumes', PUBLIC, async (request) => {
    const { q } = read(search, request.query);
    const found = BOOKS.filter(({ title, authors }) => fits(q, title, authors));
    return { items: found.map((book) => volume(book, originOf(request))) };
  });
  app.get<{ Params: { id: string } }>('/books/v1/volumes/:id', PUBLIC, async (request) => {
    const book = BOOKS.find(({ id }) => id === request.params.id);
    if (!book) throw notFound();
    return volume(book, originOf(request));
  });
  app.get<{ Querystring: { id?: string } }>('/books/content', PUBLIC, async (request, reply) => {
    // Without an `id` no book matches, so the request ends as not found. The redirect uses the id
    // from the list, not the text of the request.
    const book = BOOKS.find(({ id }) => id === request.query.id);
    if (!book) throw notFound();
    return reply.redirect(artworkPath('books', book.id));
  });

  app.get('/api/mobile/giphy/search', async (request) => ({
    data: findGifs(read(search, request.query).q, originOf(request)),
  }));

  app.post('/api/mobile/share-resolve', async (request) =>
    resolveShared(read(link, request.body), originOf(request)),
  );
}

export const outside: Area = { routes };
