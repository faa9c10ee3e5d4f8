// The codes that letters bring: they sign in, and verify an address.
import { createHmac, randomInt } from 'node:crypto';
import { clock, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { sendLetter } from './letters';
import { countTry, hasTriesLeft, noteTry } from './tries';

export const CODE_LIFETIME = 10 * MINUTE;

/**
 * Eight digits could be guessed by somebody with many addresses, so wrong tries are counted for each account. Once
 * they are used up, new letters bring codes that nobody can guess, and that need no count: strangers who keep trying
 * never keep out the one who reads the letters.
 */
const LENGTH = 8;
const UNGUESSABLE = 16;

/** All of them hold, so another letter neither replaces a code nor is needed beyond a few. */
const MOST_LETTERS = 5;

/** Short codes keep the network address that asked for them: from there they go on holding while others guess. */
export const codeTable = `
  CREATE TABLE mailedCode (
    hash TEXT NOT NULL,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    purpose TEXT NOT NULL,
    askedFrom TEXT,
    expiresAt INTEGER NOT NULL,
    PRIMARY KEY (userId, purpose, hash)
  ) WITHOUT ROWID;
`;

/** Without the server's secret the few digits could be found from their hash at once. */
const hashOf = ({ secret }: House, code: string) =>
  createHmac('sha256', secret).update(`mailed code ${code}`).digest('base64url');

interface Proof {
  email: string;
  purpose: string;
  /** The network address that asks. */
  from: string;
}

export async function mailCode(house: House, { email, purpose, from }: Proof): Promise<void> {
  const isShort = hasTriesLeft(house, email, 'mailedCode');
  const code = Array.from({ length: isShort ? LENGTH : UNGUESSABLE }, () => randomInt(10)).join('');
  await house.store.run(sql`DELETE FROM mailedCode WHERE expiresAt <= ${clock.now()}`);
  const isNew = await house.store.run(sql`INSERT INTO mailedCode (hash, userId, purpose, askedFrom, expiresAt)
    SELECT ${hashOf(house, code)}, id, ${purpose}, ${isShort ? from : null}, ${clock.now() + CODE_LIFETIME}
    FROM user WHERE email = ${email} AND ${MOST_LETTERS} > (SELECT count(*) FROM mailedCode
      WHERE userId = user.id AND purpose = ${purpose} AND (askedFrom IS NOT NULL) = ${isShort})`);
  if (!isNew) return;
  await sendLetter(house, {
    to: email,
    subject:
      purpose === 'sign-in'
        ? ['Your sign-in code', 'رمز الدخول']
        : ['Your code to confirm your email address', 'رمز تأكيد بريدك'],
    secret: code,
  });
}

/** Uses up the codes of this purpose, or refuses. */
export async function acceptCode(house: House, { email, purpose, from }: Proof, code: string): Promise<void> {
  const { store } = house;
  const held = sql`userId = (SELECT id FROM user WHERE email = ${email}) AND purpose = ${purpose}`;
  let counted: (() => void)[] = [];
  if (code.length < UNGUESSABLE) {
    const askedHere = await store.get(sql`SELECT 1 FROM mailedCode WHERE ${held} AND askedFrom = ${from}`);
    counted = askedHere
      ? [countTry(house, `${email} ${from}`, 'mailedCode'), noteTry(house, email, 'mailedCode')]
      : [countTry(house, email, 'mailedCode')];
  }
  const used = await store.get<{ expiresAt: number }>(
    sql`DELETE FROM mailedCode WHERE ${held} AND hash = ${hashOf(house, code)} RETURNING expiresAt`,
  );
  if (!used) throw new Refusal(400, 'That code is not right. Check it or ask for a new one.');
  if (used.expiresAt <= clock.now()) {
    throw new Refusal(400, 'That code has expired. Please ask for a new one.');
  }
  for (const takeBack of counted) takeBack();
  await store.run(sql`DELETE FROM mailedCode WHERE ${held}`);
}
