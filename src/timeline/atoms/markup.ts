import { WRITTEN_ADDRESS } from '@/core/links/writtenLink';

interface MarkupStyle {
  bold?: true;
  italic?: true;
  strike?: true;
}

export interface MarkupRun extends MarkupStyle {
  text: string;
}

export interface TextPiece {
  text: string;
  /** Absent for plain text. */
  kind?: 'link' | 'tag' | 'mention';
}

/** `**bold**`, `~~struck~~` or `*italic*`, whichever begins first. No pair reaches over a line break. */
const MARKUP = new RegExp(
  [
    /\*\*(\S(?:.*?\S)??)\*\*/,
    /~~(\S(?:.*?\S)??)~~/,
    /(^|[^\p{L}\p{N}*])\*(?![\s*])([^*\n\r\u2028\u2029]*?[^\s*])\*(?![\p{L}\p{N}*])/u,
  ]
    .map((form) => form.source)
    .join('|'),
  'u',
);

/** A text cut into runs of one style, without the markers. */
export function markupRuns(text: string, style: MarkupStyle = {}): MarkupRun[] {
  if (text === '') return [];
  const found = MARKUP.exec(text);
  if (!found) return [{ text, ...style }];
  const [pair, bold, strike, before = '', italic] = found;
  const own: MarkupStyle = bold ? { bold: true } : strike ? { strike: true } : { italic: true };
  return [
    ...markupRuns(text.slice(0, found.index + before.length), style),
    ...markupRuns(bold ?? strike ?? italic, { ...style, ...own }),
    ...markupRuns(text.slice(found.index + pair.length), style),
  ];
}

/** For places that show a text in one style. */
export const withoutMarkup = (text: string): string =>
  markupRuns(text)
    .map((run) => run.text)
    .join('');

const REFERENCE = new RegExp(
  [
    `(https?://${WRITTEN_ADDRESS})`,
    /(#[\p{L}\p{M}\p{N}_]+)/u.source,
    /(^|[^\p{L}\p{N}_@.])@[A-Za-z0-9_]+/u.source,
  ].join('|'),
  'gu',
);

/** A text cut at its links, tags and mentions. */
export function pieces(text: string): TextPiece[] {
  const found: TextPiece[] = [];
  let end = 0;
  for (const match of text.matchAll(REFERENCE)) {
    const [whole, link, tag, before = ''] = match;
    const start = match.index + before.length;
    if (start > end) found.push({ text: text.slice(end, start) });
    end = match.index + whole.length;
    found.push({ text: text.slice(start, end), kind: link ? 'link' : tag ? 'tag' : 'mention' });
  }
  if (end < text.length) found.push({ text: text.slice(end) });
  return found;
}

/** A quick look that tells most texts from those that may hold markup or a reference. */
export const isPlain = (text: string): boolean => !/[*~#@]|https?:/.test(text);
