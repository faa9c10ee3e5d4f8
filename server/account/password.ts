import { clock, MINUTE } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';

/** Wherever a password is asked for: guessing takes thousands. */
export const TRIES_A_MINUTE = 20;

const triesOf = perHouse(() => ({ minute: 0, byUser: new Map<string, number>() }));

/** For who is signed in and is asked for their password once more. Not for inside a transaction. */
export async function isOwnPassword(house: House, userId: string, password: string): Promise<boolean> {
  const tries = triesOf(house);
  const minute = Math.floor(clock.now() / MINUTE);
  if (tries.minute !== minute) Object.assign(tries, { minute, byUser: new Map() });
  const tried = (tries.byUser.get(userId) ?? 0) + 1;
  tries.byUser.set(userId, tried);
  if (tried > TRIES_A_MINUTE) throw new Refusal(429, 'Too many tries. Please wait a minute.');

  const account = await house.store.get<{ password: string }>(
    sql`SELECT password FROM account WHERE userId = ${userId} AND providerId = 'credential'`,
  );
  return !!account && (await house.auth.$context).password.verify({ hash: account.password, password });
}
