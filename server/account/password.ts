import { clock, MINUTE } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';

/** Wherever a password is asked for: guessing takes thousands. */
export const TRIES_A_MINUTE = 20;

/** When each person last tried. */
const triesOf = perHouse(() => new Map<string, number[]>());

/** For who is signed in and is asked for their password once more. Not for inside a transaction. */
export async function isOwnPassword(house: House, userId: string, password: string): Promise<boolean> {
  const lately = (triesOf(house).get(userId) ?? []).filter((time) => time > clock.now() - MINUTE);
  if (lately.length >= TRIES_A_MINUTE) throw new Refusal(429, 'Too many tries. Please wait a minute.');
  triesOf(house).set(userId, [...lately, clock.now()]);

  const account = await house.store.get<{ password: string }>(
    sql`SELECT password FROM account WHERE userId = ${userId} AND providerId = 'credential'`,
  );
  return !!account && (await house.auth.$context).password.verify({ hash: account.password, password });
}
