import { inReadersLanguage } from '@/design/readersLanguage';
import { english } from '@/design/sentence';

/** A call that the server refused, or that it never answered. */
export class ApiError extends Error {
  override name = 'ApiError';

  constructor(
    /** Written for the user. */
    message: string,
    /** The status of the answer; 0 when none came. */
    readonly status: number,
    readonly code?: string,
  ) {
    super(message);
  }
}

// Both languages of every sentence stand in `design/catalog/failures`.
const NO_WAY_THROUGH = "Couldn't reach Zemb. Check your connection and try again.";
const TOO_LATE = 'Zemb is taking too long to answer. Check your connection and try again.';
const UNEXPLAINED = 'The request failed ({status}). Please try again.';

const withoutAnswer = (message: string) => new ApiError(message, 0, 'NETWORK_UNAVAILABLE');
export const noWayThrough = () => withoutAnswer(NO_WAY_THROUGH);
export const tookTooLong = () => withoutAnswer(TOO_LATE);

/** The code of an answer that is a page, or empty: it comes from a gateway or a café's network, and not from the server. */
export const PAGE = 'PAGE';

/** What a refusal says whose answer has no words for people. */
export const unexplained = (status: number) => english(UNEXPLAINED, { status });

const NO_CONNECTION =
  /^(network request failed|failed to fetch|load failed|networkerror when attempting to fetch resource\.?)$/i;

/** Whether the platform itself says that nothing could be sent, in whichever words it has for that. */
export const neverSent = (failure: unknown): boolean =>
  failure instanceof TypeError && NO_CONNECTION.test(failure.message);

/**
 * What a failure means for the one who asked:
 * - `noConnection`: the server was not reached.
 * - `passing`: the server or this device is in trouble, and the same call may succeed later.
 * - `signedOut`: the server does not accept the account, or not for this.
 * - `refused`: the same call will be refused again.
 */
export type FailureKind = 'noConnection' | 'passing' | 'signedOut' | 'refused';

const KINDS: Record<number, FailureKind> = {
  0: 'noConnection',
  401: 'signedOut',
  403: 'signedOut',
  408: 'passing',
  // The server was started without its address, which whoever looks after it will notice.
  421: 'passing',
  429: 'passing',
};

export function failureKind(failure: unknown): FailureKind {
  if (!(failure instanceof ApiError)) return neverSent(failure) ? 'noConnection' : 'passing';
  if (reachedNobody(failure)) return 'noConnection';
  // While the server starts anew, many a gateway says that there is nothing at all.
  if (failure.code === PAGE) return 'passing';
  return KINDS[failure.status] ?? (failure.status >= 500 ? 'passing' : 'refused');
}

/** For an endpoint that means something of its own by a status, such as "there is none" by 404. A page does not. */
export const hasStatus = (failure: unknown, status: number): boolean =>
  failure instanceof ApiError && failure.status === status && failure.code !== PAGE;

/** Whether what was asked for, or written to, is no longer there for this account. */
export const isGone = (failure: unknown): boolean => failure instanceof ApiError && failure.code === 'GONE';

/** Whether a page came that says nothing of the server's state: a network's filter may refuse one thing and no other. */
export const isFiltered = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.code === PAGE && failure.status < 500;

/** Whether the server itself has refused something for good. */
export const isRefusal = (failure: unknown): boolean => failureKind(failure) === 'refused';

/** Whether a call of `request` got no answer. */
export const connectivityError = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.status === 0 && failure.code === 'NETWORK_UNAVAILABLE';

/**
 * The same, or something else answered in the server's place: a gateway while that starts anew, or a café's sign-in page.
 * It marks the app as offline, which looks for the end of it. A page that refuses may be about this one call.
 */
export const reachedNobody = (failure: unknown): boolean =>
  connectivityError(failure) ||
  (failure instanceof ApiError && failure.code === PAGE && (failure.status < 400 || failure.status >= 500));

/** Whether something that could not be sent may wait for a connection. The platform has many words for having none. */
export const unreachable = (failure: unknown): boolean =>
  failure instanceof TypeError || (failure instanceof ApiError && failureKind(failure) === 'noConnection');

/** Whether a failure to send may pass by itself; otherwise the server has refused it for good. */
export const worthRetrying = (failure: unknown): boolean => !isRefusal(failure);

/** Whether a call went out and was not refused: it had no connection, or the server is in trouble. It may have arrived. */
export const isUnsettled = (failure: unknown): boolean =>
  neverSent(failure) || (failure instanceof ApiError && worthRetrying(failure));

/** Whether a read is tried again at once. A server that asks for patience is left alone. */
export const worthReadingAgain = (failure: unknown): boolean =>
  connectivityError(failure) ||
  (failure instanceof ApiError && [500, 502, 503, 504].includes(failure.status));

/** What the platform throws is written for developers: of a full store it names the key and the limit. */
const isForPeople = (failure: unknown): failure is Error =>
  failure instanceof ApiError ||
  (failure instanceof Error && failure.name === 'Error' && !('code' in failure));

/**
 * What a failed action says to the person: the server's own words when it sent any, in the reader's language where
 * the catalogue has them. `otherwise` is shown as it is given.
 */
export function failureMessage(failure: unknown, otherwise = 'Please try again.'): string {
  if (neverSent(failure)) return inReadersLanguage(NO_WAY_THROUGH);
  return isForPeople(failure) && failure.message ? inReadersLanguage(failure.message) : otherwise;
}
