import { createRecent } from '@/core/recent';

const KNOWN_NAMES = ['Error', 'TypeError', 'RangeError', 'ReferenceError', 'SyntaxError'];
const BUNDLE_FRAME = /(?:^|[(/ ])((?:index\.android|app)\.bundle:[0-9]{1,9}:[0-9]{1,9})\)?$/;
const REPEAT_MS = 60_000;
const REMEMBERED = 100;

export interface ErrorReport {
  name: string;
  level: 'fatal' | 'unhandled';
  message: 'Unhandled Android error';
  stack: string;
}

/** A report as the server gets it. */
export interface SentErrorReport extends ErrorReport {
  platform: string;
  appVersion: string;
}

/** What may leave the phone of an error: never its own words, only where in our bundle it happened. */
export function sanitizedError(error: unknown, fatal: boolean): ErrorReport {
  const known = error instanceof Error && KNOWN_NAMES.includes(error.name);
  const frames = (error instanceof Error ? (error.stack ?? '') : '')
    .split('\n')
    .slice(1, 18)
    .map((line) => BUNDLE_FRAME.exec(line)?.[1])
    .filter((frame) => frame !== undefined);
  return {
    name: known ? error.name : 'Error',
    level: fatal ? 'fatal' : 'unhandled',
    message: 'Unhandled Android error',
    stack: frames.join('\n'),
  };
}

/** Sends each different report at most once a minute. */
export function createErrorReporter(send: (report: ErrorReport) => void, now: () => number = Date.now) {
  const sent = createRecent<number>(REMEMBERED);
  return (error: unknown, fatal: boolean): void => {
    const report = sanitizedError(error, fatal);
    const key = JSON.stringify(report);
    const last = sent.get(key);
    if (last !== undefined && now() - last < REPEAT_MS) return;
    sent.set(key, now());
    send(report);
  };
}
