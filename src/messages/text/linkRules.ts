import { WRITTEN_ADDRESS } from '@/core/links/writtenLink';

const LINK = new RegExp(`(?:https?|zemb)://${WRITTEN_ADDRESS}`, 'g');

/** A text cut at its links: every second piece, from the second on, is one. */
export function linkPieces(text: string): string[] {
  const pieces: string[] = [];
  let end = 0;
  for (const { 0: link, index } of text.matchAll(LINK)) {
    pieces.push(text.slice(end, index), link);
    end = index + link.length;
  }
  pieces.push(text.slice(end));
  return pieces;
}

const OPEN_TO_LINKS = [
  /^\/(friends|messages|discover|lists|leaderboard|wrapped|tour)?$/,
  /^\/settings(\/[a-z-]+)?$/,
  /^\/(profile|post|chat)\/[\w-]+$/,
  /^\/(support|status)(\/[\w-]+)?$/,
  /^\/page\/[a-z0-9-]+$/,
];

/** The route of a path that is open to links, by the name it has today. */
function routeOf(path: string): string | undefined {
  const route = path
    .replace(/^\/settings\/language$/, '/settings/appearance')
    .replace(/^\/u\//, '/profile/')
    .replace(/^\/posts\//, '/post/')
    .replace(/^\/messages\//, '/chat/');
  return OPEN_TO_LINKS.some((open) => open.test(route)) ? route : undefined;
}

const withComment = (route: string, query: string) =>
  route.startsWith('/post/') && /^comment=[\w-]+$/.test(query) ? `${route}?${query}` : route;

/** Where a link of the app leads. Other paths are refused with a message. */
export function appDestination(link: string): string {
  const [path, query = ''] = link.replace(/^zemb:\/\//, '/').split('?');
  if (!path.startsWith('/') || path.startsWith('//') || path.includes('\\')) {
    throw new Error('This link is unavailable.');
  }
  const route = routeOf(path);
  if (!route) throw new Error('This destination is not available in this version.');
  return withComment(route, query);
}

/** The computer that the server runs on calls it so, and links are copied there too. */
const AT_HOME = /^http:\/\/localhost(:\d+)?(?=\/)/;

/**
 * The screen behind a link to our own server at `origin`, as an invitation or a browser names it. Other pages there
 * have none.
 */
export function screenAt(link: string, origin: string): string | undefined {
  const address = link.replace(AT_HOME, origin);
  if (!address.startsWith(`${origin}/`)) return undefined;
  const [path, query = ''] = address.slice(origin.length).split('?');
  if (/^\/(movie|show)\/[\w-]+$/.test(path)) return `/title${path}`;
  if (/^\/(title\/(movie|show)|arcade\/(room|table))\/[\w-]+$/.test(path)) return path;
  const route = routeOf(path);
  return route && withComment(route, query);
}
