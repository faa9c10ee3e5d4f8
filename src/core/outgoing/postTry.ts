/** How a try to send a post is meant. The server reads it in `TRY_HEADER`. */
export interface PostTry {
  /** Grows with every try: an earlier one that comes late changes nothing. */
  number: number;
  /** The first of the tries whose post it takes the place of: that with which its composer was opened. */
  since: number;
  /** It is refused where it would be a second post, for its writer may take it for the first. */
  asks?: boolean;
  /** Nobody has tapped: whatever was done since to what had arrived stands. */
  byItself?: boolean;
}

export const writeTry = ({ number, since, asks, byItself }: PostTry): string =>
  `${number} replaces ${since}${asks ? ' asks' : ''}${byItself ? ' byItself' : ''}`;

export function readTry(header: string): PostTry {
  const number = Number.parseInt(header, 10) || 0;
  // Older apps leave out the one or the other.
  const [, since = number] = /replaces ?(\d*)/.exec(header) ?? [];
  return {
    number,
    since: Number(since),
    asks: header.includes('asks'),
    byItself: header.includes('byItself'),
  };
}
