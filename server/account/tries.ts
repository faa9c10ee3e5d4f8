import { createRecent } from '@/core/recent';
import { clock, DAY, HOUR, MINUTE } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { Refusal } from '../base/refusal';

/** Wherever a password is asked for: guessing takes thousands. */
export const TRIES_A_MINUTE = 20;

const QUICK = { most: TRIES_A_MINUTE, within: MINUTE, refusal: 'Too many tries. Please wait a minute.' };

const LIMITS = {
  password: QUICK,
  /** Of one network, at each call of the sign-in: a whole class may sign up behind one address, over a bad line. */
  signInCall: { ...QUICK, most: 100 },
  /** Each brings letters to a mailbox that may be somebody else's. */
  emailAddress: { most: 10, within: DAY, refusal: 'Too many tries. Please try again tomorrow.' },
  emailCode: { most: 10, within: HOUR, refusal: 'Too many tries. Please wait an hour.' },
  signIn: {
    most: 50,
    within: DAY,
    refusal: 'Too many wrong passwords for this account. Please log in with an email code.',
  },
  mailedCode: { most: 10, within: DAY, refusal: 'Too many tries. Please ask for a new code.' },
  /** Of one network, whatever addresses it names. */
  codesFrom: QUICK,
  codeLetter: { most: 8, within: DAY, refusal: '' },
  /** An authenticator's code holds for a minute and a half. */
  secondFactor: {
    most: 1,
    within: 2 * MINUTE,
    refusal: 'That code was used already. Please wait for the next one.',
  },
  appeal: {
    most: 10,
    within: DAY,
    refusal: 'You have written to us often today. Please try again tomorrow.',
  },
  /** Each stands in the lists of all its members at once, and nobody can leave it. */
  group: { most: 30, within: DAY, refusal: 'Too many tries. Please try again tomorrow.' },
  errorReport: { most: 30, within: MINUTE, refusal: 'Too many reports. Please wait a moment.' },
  resetLink: { most: 5, within: DAY, refusal: '' },
};
type Limited = keyof typeof LIMITS;

/** When who tried what. Strangers can fill this with names, so it is swept now and then. */
const triesOf = perHouse(() => ({ times: new Map<string, number[]>(), sweepAt: 1000 }));

export const forgetTries = (house: House) => triesOf(house).times.clear();

function latelyOf(house: House, who: string, what: Limited): number[] {
  const now = clock.now();
  const since = now - LIMITS[what].within;
  // A clock that ran ahead may have dated some of them later than now.
  return (triesOf(house).times.get(`${what} ${who}`) ?? []).filter((time) => time > since && time <= now);
}

export const hasTriesLeft = (house: House, who: string, what: Limited) =>
  latelyOf(house, who, what).length < LIMITS[what].most;

/** Counts a try whether or not one is left, and answers how to take it back: a right answer is no guess. */
export function noteTry(house: House, who: string, what: Limited): () => void {
  const tries = triesOf(house);
  const key = `${what} ${who}`;
  const time = clock.now();
  tries.times.set(key, [...latelyOf(house, who, what), time]);
  if (tries.times.size > tries.sweepAt) {
    for (const [each, times] of tries.times) if (times.at(-1)! < time - DAY) tries.times.delete(each);
    tries.sweepAt = 2 * tries.times.size;
  }
  return () => {
    const times = tries.times.get(key) ?? [];
    const left = times.toSpliced(times.indexOf(time), times.includes(time) ? 1 : 0);
    if (left.length) tries.times.set(key, left);
    else tries.times.delete(key);
  };
}

/** For who has proved to be no stranger. */
export const forgetTriesOf = (house: House, who: string, what: Limited) =>
  triesOf(house).times.delete(`${what} ${who}`);

/** Whoever finds a phone signed in, or has many addresses, must not be able to guess their way to an account. */
export function countTry(house: House, who: string, what: Limited): () => void {
  if (!hasTriesLeft(house, who, what)) throw new Refusal(429, LIMITS[what].refusal);
  return noteTry(house, who, what);
}

const lastGuesses = perHouse(() => createRecent<string>(1000));

/**
 * Counts a guess, unless it is the same as the last that was counted, which tells nobody anything new: on a bad line browsers
 * and phones send a call again by themselves, several times, and would use up the tries of whoever has mistyped one digit.
 * Nothing is awaited here, for they may come at the same moment.
 */
export function countGuess<Counted>(
  house: House,
  who: string,
  guess: string,
  count: () => Counted,
): Counted | undefined {
  const last = lastGuesses(house);
  if (last.get(who) === guess) return undefined;
  const counted = count();
  last.set(who, guess);
  return counted;
}
