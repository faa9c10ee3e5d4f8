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

/** Where a link of the app leads, by the route it has today. Other paths are refused with a message. */
export function appDestination(link: string): string {
  const [asked, query = ''] = link.replace(/^zemb:\/\//, '/').split('?');
  if (!asked.startsWith('/') || asked.startsWith('//') || asked.includes('\\')) {
    throw new Error('This link is unavailable.');
  }
  const path = asked
    .replace(/^\/settings\/language$/, '/settings/appearance')
    .replace(/^\/u\//, '/profile/')
    .replace(/^\/posts\//, '/post/')
    .replace(/^\/messages\//, '/chat/');
  if (!OPEN_TO_LINKS.some((route) => route.test(path))) {
    throw new Error('This destination is not available in this version.');
  }
  return path.startsWith('/post/') && /^comment=[\w-]+$/.test(query) ? `${path}?${query}` : path;
}

/** The screen that an invitation names, from the path of its link to our own server. */
export function invitedTo(path: string): string | undefined {
  if (/^\/(movie|show)\/[\w-]+$/.test(path)) return `/title${path}`;
  return /^\/arcade\/room\/[\w-]+$/.test(path) ? path : undefined;
}
