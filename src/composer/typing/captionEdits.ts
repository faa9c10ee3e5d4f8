export interface TextSelection {
  start: number;
  end: number;
}

const behind = ({ length }: string): TextSelection => ({ start: length, end: length });

/** The beginning of a username that is being typed at the caret, without its "@". */
export function mentionPrefix(body: string, { start, end }: TextSelection): string | null {
  if (start !== end) return null;
  return /(?:^|\s)@([\w.]{1,32})$/.exec(body.slice(0, start))?.[1] ?? null;
}

/** Puts a username in place of the word at the caret, and the caret behind it. */
export function withMention(body: string, { start, end }: TextSelection, username: string) {
  const before = `${body.slice(0, start).replace(/[\w.]*$/, '')}${username} `;
  const after = body.slice(end).replace(/^[\w.]*/, '');
  return { body: before + after, caret: behind(before) };
}

/** Puts a "#" at the end, and the caret behind it. */
export function withHashtagBegun(text: string) {
  const body = text === '' || text.endsWith(' ') ? `${text}#` : `${text} #`;
  return { body, caret: behind(body) };
}

/** A text without a link that has become its song, and without the empty lines that this leaves. */
export const withoutLink = (body: string, link: string) =>
  body
    .split(link)
    .join('')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .join('\n');
