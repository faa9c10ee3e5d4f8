import type { Lounge } from '../loungeStore';
import type { LoungePost } from '../loungeTypes';

export interface Line {
  /** As it was submitted, trimmed. */
  typed: string;
  /** In lower case. */
  word: string;
  argument: string;
  /** The argument in lower case. */
  lowered: string;
}

export type Command = (lounge: Lounge, line: Line) => unknown;

export function readLine(typed: string): Line {
  const [word] = typed.split(/\s/, 1);
  const argument = typed.slice(word.length).trim();
  return { typed, word: word.toLowerCase(), argument, lowered: argument.toLowerCase() };
}

/** The post that "2" or "#2" means: replies have no numbers. */
export function numbered(posts: LoungePost[], text: string): { id: string; number: number } | undefined {
  const number = Number.parseInt(text.replace(/[#\s]/g, ''), 10);
  const post = posts.filter(({ parentId }) => !parentId)[number - 1];
  return post && { id: post.id, number };
}
