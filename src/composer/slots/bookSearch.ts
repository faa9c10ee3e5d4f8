/*
 * Searches Google Books, or fetches one volume by id, and turns the answers into selections for
 * the composer. findBooks adds the app's identity and key, then fetchGoogleBooks sends the call,
 * reads each volume, removes duplicates and ranks the rest. Volumes without a usable title or id
 * are dropped along the way, while doubtful years and page counts become undefined.
 */
import { send } from '@/platform/network/http';
import type { HttpCall } from '@/platform/network/httpTypes';
import { bookService, bookSigningIdentity } from '@/platform/system/bookService';
import type { BookRecord, ComposeSelection } from '../draft/selection';

/**
 * Ids are placed in addresses without encoding, so they must match this first.
 */
export const GOOGLE_BOOK_ID = /^[\w-]{6,24}$/;

const UNAVAILABLE = 'Book search is unavailable.';
const LONGEST_TEXT = 300;
const SHOWN = 12;
const ISBN = /^(isbn\s*:?\s*)?[\dx\s-]{10,17}$/i;
const OPERATOR = /\b(intitle|inauthor|isbn):/i;

export type BookRequest = { query: string } | { id: string };

export interface BookChoice {
  id: string;
  book: BookRecord;
}

interface Volume {
  id?: string;
  volumeInfo?: {
    title?: string;
    authors?: string[];
    publishedDate?: string;
    pageCount?: number;
    imageLinks?: { thumbnail?: string; smallThumbnail?: string };
  };
}

/** Made from the id: the links of an answer may lead anywhere. */
export function googleBookCover(id: string, hasImage: boolean): string | undefined {
  if (!hasImage || !GOOGLE_BOOK_ID.test(id)) return undefined;
  return `${bookService.site}/books/content?id=${id}&printsec=frontcover&img=1&zoom=1`;
}

/**
 * Trims before cutting, and turns blank text into undefined so that callers need one test for
 * absence.
 */
const clipped = (text = '') => text.trim().slice(0, LONGEST_TEXT) || undefined;
/**
 * The limit itself is excluded, as are zero, fractions and NaN.
 */
const countBelow = (limit: number, count = 0) =>
  Number.isInteger(count) && count > 0 && count < limit ? count : undefined;

/**
 * Returns a list of one or none so that flatMap can drop unusable volumes.
 */
function readVolume({ id = '', volumeInfo: info }: Volume): BookChoice[] {
  const title = clipped(info?.title);
  if (!info || !title || !GOOGLE_BOOK_ID.test(id)) return [];
  // The year is read from four leading digits: "2023-05-01" gives 2023, while "0000" or a missing
  // date gives undefined.
  const book = {
    title,
    authors: clipped(info.authors?.join(', ')),
    coverUrl: googleBookCover(id, Boolean(info.imageLinks?.thumbnail || info.imageLinks?.smallThumbnail)),
    year: countBelow(3000, Number(/^\d{4}/.exec(info.publishedDate ?? '')?.[0])),
    pages: countBelow(100_000, info.pageCount),
  };
  return [{ id, book }];
}

/**
 * NFD splits accents from their letters so they can be removed, and each run of other signs
 * becomes one space: "Wélls!" turns into "wells".
 */
const normalised = (text = '') =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

/** The service also finds words deep inside a book; people look for a title or an author. */
function ranked(choices: BookChoice[], query: string): BookChoice[] {
  const wanted = normalised(query);
  // An ISBN or a search operator would not occur in a title, so ranking by words would discard
  // good answers.
  if (!wanted || ISBN.test(query.trim()) || OPERATOR.test(query)) return choices;
  const scoreOf = ({ book }: BookChoice) => {
    const title = normalised(book.title);
    const authors = normalised(book.authors);
    const everyWord = wanted.split(' ').every((word) => title.includes(word) || authors.includes(word));
    // The position of the first true is the score: 0 for an exact title, then 1 for a title that
    // starts with the query, 2 for one that contains it and 3 for all words found in title or
    // authors. No match gives -1 and is filtered out; ties keep the service's order.
    return [title === wanted, title.startsWith(wanted), title.includes(wanted), everyWord].indexOf(true);
  };
  return choices
    .map((choice, place) => ({ choice, place, score: scoreOf(choice) }))
    .filter(({ score }) => score >= 0)
    .sort((one, other) => one.score - other.score || one.place - other.place)
    .map(({ choice }) => choice);
}

function addressOf(request: BookRequest, key: string): string {
  const volumes = `${bookService.api}/books/v1/volumes`;
  const keyed = `key=${encodeURIComponent(key)}`;
  if ('id' in request) return `${volumes}/${request.id}?${keyed}`;
  return `${volumes}?${keyed}&q=${encodeURIComponent(request.query.trim())}&printType=books&maxResults=24`;
}

export async function fetchGoogleBooks(
  request: BookRequest,
  key: string,
  fetchOptions: Pick<HttpCall, 'signal' | 'headers'> = {},
): Promise<BookChoice[]> {
  if (!key) throw new Error(UNAVAILABLE);
  // Must come before addressOf, which puts the id into the path as it is.
  if ('id' in request && !GOOGLE_BOOK_ID.test(request.id)) return [];
  try {
    const call = { ...fetchOptions, withoutCookies: true, redirect: 'error' } as const;
    const answer = await send(addressOf(request, key), call);
    if ('id' in request && answer.status === 404) return [];
    if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    const body: Volume & { items?: Volume[] } = JSON.parse(await answer.text());
    // An answer that carries another id than the one asked for counts as not found.
    if ('id' in request) return readVolume(body).filter(({ id }) => id === request.id);
    const choices = (body.items ?? []).flatMap(readVolume);
    // Keeps the first volume of each id, before the cut to twelve so that duplicates take no
    // places.
    const distinct = choices.filter((choice) => choices.find(({ id }) => id === choice.id) === choice);
    return ranked(distinct, request.query).slice(0, SHOWN);
  } catch (cause) {
    // Failed statuses and malformed JSON end here too, with the original error kept as the cause.
    throw new Error("Couldn't load books. Try again.", { cause });
  }
}

export async function findBooks(request: BookRequest, signal?: AbortSignal): Promise<ComposeSelection[]> {
  const identity = bookSigningIdentity();
  if (!identity) throw new Error(UNAVAILABLE);
  const headers = { 'X-Android-Package': identity.packageName, 'X-Android-Cert': identity.sha1 };
  const choices = await fetchGoogleBooks(request, bookService.key, { signal, headers });
  return choices.map(({ id, book }) => ({
    targetType: 'book',
    bookId: id,
    book,
    title: book.title,
    artist: book.authors,
    posterPath: book.coverUrl,
    year: book.year?.toString(),
  }));
}
