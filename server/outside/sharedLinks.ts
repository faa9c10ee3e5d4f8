/*
 * Tells from a share's link alone whether it is about a title, a song or a book. resolveShared
 * picks one link, lets titleAt, songAt and bookAt look in turn for an id they hold, and adds the
 * caption to the first hit. A link that none of them knows stays a plain link, and a share without
 * one is text.
 */
import type { MusicProvider, ShareResolution } from '@/composer/share/shareTypes';
import { withoutLink } from '@/composer/typing/captionEdits';
import { extractMusicUrl } from '@/core/links/musicLinks';
import { sharedTitle } from '@/core/links/shareParams';
import { BEHIND } from '@/core/links/writtenLink';
import { catalogue } from '../titles/catalogue';
import { artworkPath } from './artwork';
import { BOOKS } from './books';
import { TRACKS } from './songs';

/** Read in order, on hosts that are known to be a music service's. */
const PROVIDERS: [RegExp, MusicProvider][] = [
  [/spotify/, 'spotify'],
  [/apple/, 'apple_music'],
  [/music\.youtube/, 'youtube_music'],
  [/soundcloud/, 'soundcloud'],
  [/anghami/, 'anghami'],
  [/deezer/, 'deezer'],
  [/tidal/, 'tidal'],
  [/amazon/, 'amazon_music'],
  [/shazam/, 'shazam'],
  [/\.link$|odesli/, 'songlink'],
];

/** Services put an id into the path or into the query. */
const idsIn = ({ pathname, searchParams }: URL) => [...pathname.split('/'), ...searchParams.values()];

/**
 * The id goes through String because the catalogue is searched with a string next to the target
 * type.
 */
function titleAt(url: string): ShareResolution | undefined {
  const named = sharedTitle(url);
  const title = named && catalogue.find(named.targetType, String(named.targetId));
  if (!title) return undefined;
  const { id, posterPath } = title;
  return { kind: 'watching', media: { id, title: title.title, artworkUrl: posterPath, sourceUrl: url } };
}

function songAt(url: string, origin: string): ShareResolution | undefined {
  const address = new URL(url);
  // An id has to equal a whole path segment or a whole query value: "/track/neonrain0006" splits
  // into "", "track" and "neonrain0006", and the last one hits.
  const track = extractMusicUrl(url) && TRACKS.find(({ id }) => idsIn(address).includes(id));
  if (!track) return undefined;
  const { id, title, artist } = track;
  // The host decides, and the first pattern that fits wins. On a host that fits none, provider is
  // undefined and the song still resolves.
  const provider = PROVIDERS.find(([host]) => host.test(address.hostname))?.[1];
  const artworkUrl = origin + artworkPath('songs', id);
  return { kind: 'listening', media: { id, title, subtitle: artist, artworkUrl, provider, sourceUrl: url } };
}

function bookAt(url: string): ShareResolution | undefined {
  const book = BOOKS.find(({ id }) => idsIn(new URL(url)).includes(id));
  return book && { kind: 'book', bookId: book.id, url };
}

/**
 * The last character may be neither a space nor one of BEHIND, so the greedy match steps back over
 * such characters at the end of a link.
 */
const LINK = new RegExp(`https?://\\S*[^\\s${BEHIND}]`);

/** What a share is about, told by the form of its link alone: nothing is ever fetched on behalf of a link. */
export function resolveShared(shared: { url?: string; text?: string }, origin: string): ShareResolution {
  const { text = '' } = shared;
  const url = shared.url ?? LINK.exec(text)?.[0];
  if (!url) return { kind: 'text', caption: text };
  // canParse comes first because songAt and bookAt call new URL, which throws on a malformed
  // address. Such a link falls through to the plain kind below.
  const known = URL.canParse(url) && (titleAt(url) ?? songAt(url, origin) ?? bookAt(url));
  if (known) return { ...known, caption: withoutLink(text, url) };
  // A link that the caption already contains is not given a second time.
  return { kind: 'link', caption: shared.text, url: text.includes(url) ? undefined : url };
}
