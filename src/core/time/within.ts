import { deadline } from '../abort';
import { tookTooLong } from '../failure';

/** Gives work a signal that fires when the time has passed, or with the first of the given ones. Late work fails. */
export async function within<Answer>(
  milliseconds: number,
  work: (signal: AbortSignal) => Promise<Answer>,
  ...sources: (AbortSignal | undefined)[]
): Promise<Answer> {
  const limit = deadline(milliseconds, ...sources);
  try {
    return await work(limit.signal);
  } catch (failure) {
    throw limit.expired() ? tookTooLong() : failure;
  } finally {
    limit.close();
  }
}
