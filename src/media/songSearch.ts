import { joined } from '@/core/joined';
import { ORIGIN } from '@/core/mediaUrls';
import { send } from '@/platform/network/http';

// Settings of the build. Without them our own server stands in for the music search service.
const SERVICE = process.env.EXPO_PUBLIC_SONG_SEARCH || ORIGIN;
const PREVIEW_DOMAINS = (process.env.EXPO_PUBLIC_SONG_PREVIEW_DOMAINS ?? '').split(',').filter(Boolean);

/** Where the stand-in keeps its clips and covers. The rest of our server is no place for a song to point at. */
const OWN_SONGS = `${ORIGIN}/uploads/demo/`;

interface FoundSong {
  trackName?: string;
  artistName?: string;
  previewUrl?: unknown;
}

const found = new Map<string, string | null>();

/** Makes spellings of the same words equal. */
const fold = (text: string) =>
  text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[‘’]/g, "'")
    .replace(/\s+/g, ' ')
    .trim();

/** The title without its version: what follows a dash or stands in brackets. */
function coreTitle(title: string): string {
  const core = title.split(' - ', 1)[0].replace(/\s*[([][^)\]]*[)\]]/g, '');
  return fold(core) || fold(title);
}

/** Only the first of several artists. Rows name the album behind a middle dot. */
const leadArtist = (artist: string) => artist.split(/, | & | · /, 1)[0].trim();

/** The address, if it is one of the music service's. */
export function trustedSongAddress(address: unknown): string | null {
  if (typeof address !== 'string') return null;
  try {
    const { protocol, hostname, href } = new URL(address);
    const isService =
      protocol === 'https:' &&
      PREVIEW_DOMAINS.some((domain: string) => hostname.toLowerCase().endsWith(`.${domain}`));
    return isService || href.startsWith(OWN_SONGS) ? address : null;
  } catch {
    return null;
  }
}

function pick(songs: FoundSong[], title: string, artist: string, exact: boolean): FoundSong | undefined {
  const wanted = fold(artist);
  const candidates = songs.filter((song) => {
    const name = fold(song.artistName ?? '');
    return song.previewUrl && (!wanted || (name && (name.includes(wanted) || wanted.includes(name))));
  });
  if (!exact) return candidates[0] ?? songs[0];
  return (
    candidates.find((song) => fold(song.trackName ?? '') === fold(title)) ??
    candidates.find((song) => coreTitle(song.trackName ?? '') === coreTitle(title))
  );
}

const search = joined(async (key: string, title: string, artist: string, exact: boolean) => {
  const lead = leadArtist(artist);
  const term = encodeURIComponent(`${coreTitle(title)} ${lead}`.trim());
  const address = `${SERVICE}/search?term=${term}&media=music&entity=song&limit=10`;
  const answer = await send(address, { withoutCookies: true });
  if (!answer.ok) return null;
  const { results } = JSON.parse(await answer.text());
  const song = pick(Array.isArray(results) ? results : [], title, lead, exact);
  const preview = trustedSongAddress(song?.previewUrl);
  found.set(key, preview);
  return preview;
});

/** The address of a short clip of a song; null when there is none or the search failed. */
export async function fetchSongPreviewUrl(
  title: string,
  artist: string,
  exact = false,
): Promise<string | null> {
  const song = title.trim();
  const by = artist.trim();
  if (!song && !by) return null;
  const key = `${exact}:${song}\u001f${by}`.toLowerCase();
  const known = found.get(key);
  if (known !== undefined) return known;
  return search(key, song, by, exact).catch(() => null);
}
