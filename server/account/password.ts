import type { House } from '../base/house';
import { sql } from '../base/sql';
import { countTry } from './tries';

/** For who is signed in and is asked for their password once more. Not for inside a transaction. */
export async function isOwnPassword(house: House, userId: string, password: string): Promise<boolean> {
  countTry(house, userId, 'password');
  const account = await house.store.get<{ password: string }>(
    sql`SELECT password FROM account WHERE userId = ${userId} AND providerId = 'credential'`,
  );
  return !!account && (await house.auth.$context).password.verify({ hash: account.password, password });
}
