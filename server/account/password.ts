import type { House } from '../base/house';
import { sql } from '../base/sql';
import { countTry, forgetTriesOf } from './tries';

/** For who is signed in and is asked for their password once more. Not for inside a transaction. */
export async function isOwnPassword(house: House, userId: string, password: string): Promise<boolean> {
  countTry(house, userId, 'password');
  const account = await house.store.get<{ password: string }>(
    sql`SELECT password FROM account WHERE userId = ${userId} AND providerId = 'credential'`,
  );
  return !!account && (await house.auth.$context).password.verify({ hash: account.password, password });
}

/** Every link to a new password ends with the old one, and new ones may come. */
export async function dropResetLinks(house: House, userId: string, email: string): Promise<void> {
  await house.store.run(
    sql`DELETE FROM verification WHERE value = ${userId} AND identifier LIKE 'reset-password:%'`,
  );
  forgetTriesOf(house, email, 'resetLink');
}
