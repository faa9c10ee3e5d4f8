// Checks that the validators of published records share. Lengths count the text as received, untrimmed.

export const isText = (value: unknown, longest = Number.POSITIVE_INFINITY): value is string =>
  typeof value === 'string' && value.length <= longest;

export const isFilledText = (value: unknown, longest: number): value is string =>
  isText(value, longest) && value.trim() !== '';

export const isOneOf = <T extends string>(names: readonly T[], value: unknown): value is T =>
  names.includes(value as T);

export const validSlug = (value: unknown): value is string =>
  typeof value === 'string' && /^[a-z0-9][a-z0-9-]{1,63}$/.test(value);

export function isSafeHttpsUrl(text: string): boolean {
  try {
    return new URL(text).protocol === 'https:';
  } catch {
    return false;
  }
}

/** A path inside the app or an https address. */
export const isAppLink = (text: string): boolean =>
  (text.startsWith('/') && !text.startsWith('//') && !text.includes('\\')) || isSafeHttpsUrl(text);

const DATE_TIME = /^\d{4}-\d\d-\d\d(T\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:\d\d)?)?$/;

/** Engines parse far more than ISO 8601, and not the same: a published date must mean one instant everywhere. */
export const validDate = (value: unknown): value is string =>
  typeof value === 'string' && DATE_TIME.test(value) && Number.isFinite(Date.parse(value));

export interface Period {
  startsAt?: string;
  endsAt?: string;
}

/** From the start until just before the end; a missing end leaves that side open. */
export const isWithin = ({ startsAt, endsAt }: Period, now: number): boolean =>
  (startsAt === undefined || Date.parse(startsAt) <= now) &&
  (endsAt === undefined || Date.parse(endsAt) > now);

export const startsBeforeItEnds = (startsAt: string, endsAt: string): boolean =>
  Date.parse(startsAt) < Date.parse(endsAt);
