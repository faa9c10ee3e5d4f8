import type { z } from 'zod';

/** A request that the server declines. The text is shown to people as it stands: a finished sentence. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly code?: string,
  ) {
    super(message);
  }
}

/**
 * For a post or Poof that is no longer there for this reader, or takes no more words. The app then forgets what it
 * remembers of it, and what was written for it.
 */
export const gone = (message: string, status = 404) => new Refusal(status, message, 'GONE');

export const notFound = (message = 'This is no longer available.') => new Refusal(404, message);

/** Reads a body or query at the door; anything of another shape is refused. */
export function read<Schema extends z.ZodType>(schema: Schema, value: unknown): z.output<Schema> {
  const result = schema.safeParse(value ?? {});
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  // A schema's own message is written for people; the library's are not.
  throw new Refusal(
    400,
    issue.message.endsWith('.') ? issue.message : 'Something in this request is missing or not right.',
  );
}
