import { clock, HOUR, MINUTE } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { Refusal } from '../base/refusal';

/** Wherever a password is asked for: guessing takes thousands. */
export const TRIES_A_MINUTE = 20;

const HOURLY = { most: 10, within: HOUR, wait: 'an hour' };

const LIMITS = {
  password: { most: TRIES_A_MINUTE, within: MINUTE, wait: 'a minute' },
  emailAddress: HOURLY,
  emailCode: HOURLY,
};

/** When each account tried what. */
const triesOf = perHouse(() => new Map<string, number[]>());

/** Whoever finds a phone signed in must not be able to guess their way to the account. */
export function countTry(house: House, userId: string, what: keyof typeof LIMITS): void {
  const { most, within, wait } = LIMITS[what];
  const key = `${what} ${userId}`;
  const lately = (triesOf(house).get(key) ?? []).filter((time) => time > clock.now() - within);
  if (lately.length >= most) throw new Refusal(429, `Too many tries. Please wait ${wait}.`);
  triesOf(house).set(key, [...lately, clock.now()]);
}
