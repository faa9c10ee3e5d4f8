import { BEHIND } from './writtenLink';

// The sites whose links stand for a song, one line per service, short-link domains included.
const MUSIC_HOSTS = new Set([
  ...['music.apple.com', 'itunes.apple.com', 'geo.music.apple.com'],
  ...['open.spotify.com', 'play.spotify.com', 'spotify.link'],
  ...['music.youtube.com'],
  ...['deezer.com', 'www.deezer.com', 'link.deezer.com'],
  ...['soundcloud.com', 'www.soundcloud.com', 'm.soundcloud.com', 'on.soundcloud.com'],
  ...['tidal.com', 'listen.tidal.com'],
  ...['anghami.com', 'play.anghami.com', 'open.anghami.com'],
  ...['shazam.com', 'www.shazam.com'],
  ...['song.link', 'album.link', 'odesli.co'],
]);
/** One site per country. */
const MUSIC_HOST_PATTERN = /^music\.amazon(\.[a-z]+){1,2}$/;
const VIDEO_HOSTS = new Set(['youtube.com', 'www.youtube.com', 'm.youtube.com', 'youtu.be']);

function isMusicLink(link: string, strict: boolean): boolean {
  if (link.length > 2048) return false;
  let url: URL;
  try {
    url = new URL(link);
  } catch {
    return false;
  }
  if (url.username || url.password || url.port || url.pathname === '/') return false;
  if (/^https?:\/\/[^/?#]*:\d+/i.test(link)) return false; // The parser hides a scheme's usual port.
  const host = url.hostname;
  return MUSIC_HOSTS.has(host) || MUSIC_HOST_PATTERN.test(host) || (!strict && VIDEO_HOSTS.has(host));
}

const ENDING = new RegExp(`[${BEHIND}]+$`);

/** The first link to a song in a text. A link to a video counts unless `strict`. */
export function extractMusicUrl(text: string, strict = false): string | null {
  for (const [found] of text.matchAll(/https?:\/\/[^\s<>()"']*/gi)) {
    const link = found.replace(ENDING, '');
    if (isMusicLink(link, strict)) return link;
  }
  return null;
}
