/*
 * Decides which of the server's links may be shown and which mark each one gets. `shownLinks`
 * checks, limits and trims the list; `markOf` then looks for a known service, and after that for a
 * symbol. Both work on plain data, without the theme or the network.
 */
import type { IconName } from '@/design/controls/Icon';

export interface AppLink {
  id: string;
  /** A path of the app, a "mailto:" address or an "https://" one. */
  url: string;
  title: string;
  titleAr?: string;
  iconUrl?: string;
  symbol?: string;
}

const MOST_LINKS = 8;
const LONGEST_ADDRESS = 500;

/**
 * Takes any value, since the list comes from the server unchecked. An address passes as a path, as
 * a mail address or as an https one, and everything else is refused.
 */
export function isUsableAppLinkUrl(value: unknown): boolean {
  if (typeof value !== 'string') return false;
  const url = value.trim();
  // Refuses blanks and control characters inside the address. Those around it are trimmed first.
  if (url.length > LONGEST_ADDRESS || /[^!-\uffff]|\s/.test(url)) return false;
  // "/page/about" passes. "//host" does not, since a second slash would make it the address of
  // another host, and neither does a path with a dot or a query.
  if (url.startsWith('/')) return /^\/(?!\/)[\w/-]{0,199}$/.test(url);
  if (/^mailto:/i.test(url)) return /^[^@,;]+@[^@,;]+\.[^@,;]+$/.test(url.slice(7).split('?')[0]);
  const [, host] = /^https:\/\/([^/?#:@\\]+)(?::\d{1,5})?(?:[/?#]|$)/i.exec(url) ?? [];
  const labels = host?.split('.') ?? [];
  return labels.length > 1 && !labels.includes('');
}

/**
 * Filtered before it is cut, so a bad link does not use up one of the eight places. The address is
 * trimmed because callers look at how it starts.
 */
export const shownLinks = (links: AppLink[] = []): AppLink[] =>
  links
    .filter(({ url }) => isUsableAppLinkUrl(url))
    .slice(0, MOST_LINKS)
    .map((link) => ({ ...link, url: link.url.trim() }));

/** A glyph, or a letter where the font has none; the colour is one of the look's or the service's own. */
export type LinkMark = ({ glyph: IconName } | { letter: string }) & { color: 'fg' | 'accent' | `#${string}` };

/**
 * Each row holds a word sought in the title, pieces sought in the address, and the mark. The first
 * row that matches wins.
 */
const SERVICES: [name: string, domains: string[], mark: LinkMark][] = [
  // With what stands before it, or every domain that ends in this letter would match.
  ['twitter', ['//x.com', '.x.com', 'twitter.com'], { letter: '𝕏', color: 'fg' }],
  ['instagram', ['instagram.com'], { glyph: 'logo-instagram', color: '#D62976' }],
  ['tiktok', ['tiktok.com'], { glyph: 'logo-tiktok', color: 'fg' }],
  ['youtube', ['youtube.com', 'youtu.be'], { glyph: 'logo-youtube', color: '#FF0000' }],
  ['discord', ['discord.gg', 'discord.com'], { glyph: 'logo-discord', color: '#5865F2' }],
  ['telegram', ['//t.me', 'telegram.'], { glyph: 'paper-plane', color: '#26A5E4' }],
  ['snapchat', ['snapchat.com'], { glyph: 'logo-snapchat', color: '#E6C200' }],
  ['github', ['github.com'], { glyph: 'logo-github', color: 'fg' }],
  ['linkedin', ['linkedin.com'], { glyph: 'logo-linkedin', color: '#0A66C2' }],
  ['reddit', ['reddit.com'], { glyph: 'logo-reddit', color: '#FF4500' }],
];

const SYMBOLS: ReadonlyMap<string | undefined, IconName> = new Map([
  ['globe', 'globe-outline'],
  ['envelope', 'mail'],
  ['lifepreserver', 'help-buoy'],
  ['link', 'link'],
  ['play', 'play-circle'],
  ['bubble', 'chatbubble'],
  ['camera', 'camera'],
  ['megaphone', 'megaphone'],
]);

export function markOf(link: AppLink): LinkMark {
  const url = link.url.toLowerCase();
  const title = link.title.toLowerCase().replace(/^x$/, 'twitter');
  const service = SERVICES.find(
    ([name, domains]) => title.includes(name) || domains.some((domain) => url.includes(domain)),
  );
  if (service) return service[2];
  // A mail address gets the envelope even if the server names another symbol. An unknown or
  // missing symbol gives the globe.
  const symbol = url.startsWith('mailto:') ? 'envelope' : link.symbol;
  return { glyph: SYMBOLS.get(symbol) ?? 'globe-outline', color: 'accent' };
}
