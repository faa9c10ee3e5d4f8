import { send } from '@/platform/network/http';
import type { HttpAnswer, HttpCall } from '@/platform/network/httpTypes';
import { abortOf, deadline, stopIfAborted } from './abort';
import { accountSignal, sameAccount } from './account';
import { setOffline } from './connection';
import {
  ApiError,
  failureMessage,
  neverSent,
  noWayThrough,
  PAGE,
  reachedNobody,
  tookTooLong,
  unexplained,
  worthReadingAgain,
} from './failure';
import { isRecord } from './isRecord';
import { ORIGIN } from './mediaUrls';
import { CHOICE_HEADER, KEY_HEADER, sendingKey } from './outgoing/key';
import { WEB_PORT } from './shell/webPort';
import { BEHIND_UTC_HEADER } from './time/dates';
import { noteServerTime } from './time/serverNow';
import { within } from './time/within';

export const CLIENT_ID = WEB_PORT ? 'web' : 'android';

const READ_LIMIT = 8000;
const TRIES = 3;
/** What a phone had begun before it slept must not come again over a newer choice, made elsewhere. */
const LATEST_TRY = 20_000;
/** `ZembPackage.java` takes a line for dead that has kept silent for so long. */
const SILENCE = 12_000;
/** Browsers refuse a long one. */
const LONGEST_KEPT_ALIVE = 10_000;

export interface RequestOptions {
  method?: string;
  body?: unknown;
  signal?: AbortSignal;
  headers?: Record<string, string>;
  /** Lets a call arrive though its page is closed meanwhile, if it is small. */
  keepalive?: boolean;
  /**
   * For a write that may come twice, as it says what is to hold: a lost answer is then asked for again, too. `late` is for
   * what its writer has before them and sends again themselves, unless the line had died without a word.
   */
  again?: boolean | 'late';
  /**
   * What the call chooses, such as "audience". Of two calls of this app about the same, at one address, the later one
   * holds, even if it comes first. The other then answers null: nothing is left to do.
   */
  chooses?: string;
  /** False keeps a refusal of this call from ending the sign-in. */
  reportAccessLost?: boolean;
}

/** The sign-in state listens here for the server's word that it no longer accepts the account. */
export const accessLost: { handler: (code: string, why?: string) => void } = { handler: () => {} };

export function requestErrorDetail(error: Error): string {
  return error instanceof ApiError && error.status > 0
    ? `HTTP ${error.status} · ${failureMessage(error)}`
    : failureMessage(error);
}

let opening: Promise<void> | undefined;

/** For the app's start: sending calls and taking their answers would hold up a frame that needs none of them. */
export function readAfter(frame: Promise<void>): void {
  opening = frame;
  frame.then(() => {
    opening = undefined;
  });
}

/** Headers of experimental features, for calls made outside `request`. */
export function experimentalHeaders(): Record<string, string> {
  return {};
}

const THIS_RUN = sendingKey();
let choices = 0;

/**
 * By its key the server knows a try whose answer was lost, and leaves what another device has chosen since. By its number
 * it knows a choice that comes after a later one.
 */
function named(options: RequestOptions): RequestOptions {
  const { again, chooses, headers } = options;
  if (chooses) choices += 1;
  return {
    ...options,
    headers: {
      ...(again && { [KEY_HEADER]: sendingKey() }),
      ...(chooses && { [CHOICE_HEADER]: `${choices} ${THIS_RUN} ${chooses}` }),
      ...headers,
    },
  };
}

/**
 * Every JSON call to the server. Reads are tried again, end after a few seconds and end with their
 * account; writes are sent once, unless they may come `again`, and run as long as they take.
 */
export async function request<T = unknown>(path: string, asked: RequestOptions = {}): Promise<T> {
  const options = named(asked);
  const reading = (options.method ?? 'GET') === 'GET';
  const isSameAccount = sameAccount();
  const started = Date.now();
  const limit = reading ? deadline(READ_LIMIT, accountSignal(), options.signal) : undefined;
  const signal = limit?.signal ?? options.signal;
  const passed = () => Date.now() - started;
  function mayPass(failure: unknown) {
    if (reading) return worthReadingAgain(failure);
    return reachedNobody(failure) && (options.again === 'late' ? passed() >= SILENCE : options.again);
  }
  try {
    for (let tried = 1; ; tried += 1) {
      try {
        return (await attempt(path, options, isSameAccount, signal)) as T;
      } catch (thrown) {
        if (options.signal?.aborted) throw abortOf(options.signal);
        const failure = limit?.expired() ? tookTooLong() : thrown;
        if (tried < TRIES && !signal?.aborted && mayPass(failure)) {
          await retryDelay(500 * tried, signal);
          // A write does not end with its account, and must not go out for the next one.
          if (reading || (isSameAccount() && passed() < LATEST_TRY)) continue;
        }
        if (reachedNobody(failure) && isSameAccount()) setOffline(true);
        throw failure;
      }
    }
  } finally {
    limit?.close();
  }
}

/** Waits, but no longer than until the signal fires. */
function retryDelay(milliseconds: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, milliseconds);
    signal?.addEventListener('abort', end);
  });
}

/** Sends a call and reads the whole answer. One that breaks off is none. */
async function exchange(path: string, call: HttpCall) {
  const askedAt = Date.now();
  try {
    const answer = await send(ORIGIN + path, call);
    const time = Number(answer.headers.get('X-Zemb-Time'));
    if (time) noteServerTime(time, askedAt);
    return { answer, time, text: await answer.text() };
  } catch (failure) {
    throw neverSent(failure) && !call.signal?.aborted ? noWayThrough() : failure;
  }
}

async function attempt(
  path: string,
  options: RequestOptions,
  isSameAccount: () => boolean,
  signal?: AbortSignal,
): Promise<unknown> {
  const { method = 'GET' } = options;
  if (opening && method === 'GET') await opening;
  stopIfAborted(signal);
  const body = options.body === undefined ? undefined : JSON.stringify(options.body);
  const isShort = (body?.length ?? 0) < LONGEST_KEPT_ALIVE;
  const headers = {
    Origin: ORIGIN,
    Accept: 'application/json',
    'X-Zemb-Client': CLIENT_ID,
    'X-Zemb-Reactors': 'fit',
    [BEHIND_UTC_HEADER]: String(new Date().getTimezoneOffset()),
    ...(body === undefined ? {} : { 'Content-Type': 'application/json' }),
    ...options.headers,
  };
  const keepalive = options.keepalive && isShort;
  const sent = (signal?: AbortSignal) =>
    exchange(path, { method, signal, keepalive, headers, ...(body === undefined ? {} : { body }) });
  // A phone takes a silent line for dead by itself, a browser only after minutes.
  const isPatient = !options.again || !isShort;
  const { answer, time, text } = await (isPatient ? sent(signal) : within(SILENCE + 1000, sent, signal));
  stopIfAborted(signal);
  const current = isSameAccount();
  if (method === 'GET' && !current) throw new ApiError('The account changed.', 0, 'ACCOUNT_CHANGED');
  // Only the server's own answers name its time. What a gateway or a café's network says in its place is no success.
  const mayBeEmpty = answer.ok && method !== 'GET' && time > 0;
  const said = parsed(text || (mayBeEmpty ? 'null' : ''));
  if (current && said !== undefined) setOffline(false);
  return readAnswer(answer, said, current && options.reportAccessLost !== false);
}

/** What an answer says in JSON; undefined for a page. */
export function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function readAnswer({ ok, status }: HttpAnswer, body: unknown, reportAccessLost: boolean): unknown {
  const record = isRecord(body) ? body : undefined;

  if (ok) {
    if (body === undefined) {
      throw new ApiError('Zemb returned an unreadable response. Please try again.', status, PAGE);
    }
    if (record?.ok === false) {
      throw new ApiError(textOf(record.error) || 'This action could not be completed.', status);
    }
    return body;
  }

  const code = body === undefined ? PAGE : textOf(record?.code);
  if (reportAccessLost && ((status === 401 && record) || code === 'ACCOUNT_RESTRICTED')) {
    accessLost.handler(code || 'SESSION_EXPIRED', textOf(record?.error));
  }
  throw new ApiError(textOf(record?.error) ?? textOf(record?.message) ?? unexplained(status), status, code);
}

export const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);
