export interface ShareParams {
  text: string;
  url: string;
  /** The images of a share, kept by the device under this id. */
  handle: string | null;
}

export interface SharedTitleRef {
  targetType: 'movie' | 'show';
  targetId: number;
}

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/;
const PLAIN_WEB_ADDRESS = /^https?:\/\/[^\s/@?#]+(?:[/?#]\S*)?$/i;
const TITLE_PAGE = /^https:\/\/(?:www\.)?themoviedb\.org\/(movie|tv)\/([1-9][0-9]*)(?:[-/?#]|$)/;

/** Trimmed and cut, never in the middle of a character. */
function clipped(value: unknown, length: number): string {
  if (typeof value !== 'string') return '';
  return value
    .trim()
    .slice(0, length)
    .replace(/[\uD800-\uDBFF]$/, '');
}

/** What other apps hand over, cleaned. */
export function parseShareParams(params: { url?: unknown; text?: unknown; handle?: unknown }): ShareParams {
  const url = clipped(params.url, 2048);
  const { handle } = params;
  return {
    text: clipped(params.text, 4000),
    url: PLAIN_WEB_ADDRESS.test(url) ? url : '',
    handle: typeof handle === 'string' && UUID.test(handle) ? handle : null,
  };
}

/** The film or show whose page in the film database a link opens. */
export function sharedTitle(url: string): SharedTitleRef | null {
  const [, kind, digits] = TITLE_PAGE.exec(url) ?? [];
  const targetId = Number(digits);
  if (!kind || !Number.isSafeInteger(targetId)) return null;
  return { targetType: kind === 'tv' ? 'show' : 'movie', targetId };
}
