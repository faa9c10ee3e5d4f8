// The codes that letters bring: they sign in, and verify an address.
import { createHmac, randomInt } from 'node:crypto';
import { clock, DAY, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { sendLetter } from './letters';
import { countGuess, countTry, forgetTriesOf, hasTriesLeft, noteTry } from './tries';

export const CODE_LIFETIME = 10 * MINUTE;
export const USED_UP = 'That code has expired. Please ask for a new one.';

/**
 * Eight digits could be guessed by somebody with many addresses, so wrong tries are counted for each account. Once
 * they are used up, new letters bring codes that nobody can guess, and that need no count: strangers who keep trying
 * never keep out the one who reads the letters.
 */
const LENGTH = 8;
const UNGUESSABLE = 16;

/**
 * Short codes keep the network address that asked for them: from there they go on holding while others guess. A code
 * proves the mailbox, whoever has it, so it outlives a sign-up that somebody else began with the address.
 */
export const codeTable = `
  CREATE TABLE mailedCode (
    mailbox TEXT NOT NULL DEFAULT '',
    hash TEXT NOT NULL,
    askedFrom TEXT,
    expiresAt INTEGER NOT NULL,
    PRIMARY KEY (mailbox, hash)
  ) WITHOUT ROWID;
`;

const PURPOSES = ['sign-in', 'email-verification'] as const;
export type Purpose = (typeof PURPOSES)[number];

/** Without the server's secret the few digits could be found from their hash at once. */
const hashOf = ({ secret }: House, code: string) =>
  createHmac('sha256', secret).update(`mailed code ${code}`).digest('base64url');

interface Proof {
  email: string;
  purpose: Purpose;
  /** The network address that asks. */
  from: string;
}

const mailboxOf = (house: House, { email, purpose }: Pick<Proof, 'email' | 'purpose'>) =>
  hashOf(house, `${purpose} ${email}`);

const KEEP = [
  'Many codes were asked for today, so this one holds for 24 hours, and no other comes until then. Give it to nobody.',
  'طُلبت اليوم رموز كثيرة، لذلك يبقى هذا الرمز صالحًا ٢٤ ساعة، ولن يصلك غيره قبلها. لا تعطه أحدًا.',
] as const;

/**
 * So that nobody can fill a mailbox, a day has few letters. Nor can anybody use them up to keep its owner out: the last
 * one brings a code that holds until there are others.
 */
export async function mailCode(house: House, proof: Proof): Promise<void> {
  const { email, purpose, from } = proof;
  const mailbox = mailboxOf(house, proof);
  if (!hasTriesLeft(house, mailbox, 'codeLetter')) return;
  noteTry(house, mailbox, 'codeLetter');
  const isLast = !hasTriesLeft(house, mailbox, 'codeLetter');
  const isShort = !isLast && hasTriesLeft(house, email, 'mailedCode');
  const code = Array.from({ length: isShort ? LENGTH : UNGUESSABLE }, () => randomInt(10)).join('');
  const now = clock.now();
  await house.store.batch([
    sql`DELETE FROM mailedCode WHERE expiresAt <= ${now}`,
    sql`INSERT INTO mailedCode (mailbox, hash, askedFrom, expiresAt) VALUES
      (${mailbox}, ${hashOf(house, code)}, ${isShort ? from : null}, ${now + (isLast ? DAY : CODE_LIFETIME)})`,
  ]);
  await sendLetter(house, {
    to: email,
    subject:
      purpose === 'sign-in'
        ? ['Your sign-in code', 'رمز الدخول']
        : ['Your code to confirm your email address', 'رمز تأكيد بريدك'],
    secret: code,
    advice: isLast ? KEEP : undefined,
  });
}

/** Counts a try, and answers how to take it back. */
function countCode(house: House, { email, from }: Proof, code: string, askedHere: boolean) {
  const counted = [countTry(house, from, 'codesFrom')];
  if (code.length < UNGUESSABLE) {
    if (askedHere) counted.push(countTry(house, `${email} ${from}`, 'mailedCode'));
    counted.push((askedHere ? noteTry : countTry)(house, email, 'mailedCode'));
  }
  return counted;
}

/** Uses up the codes of this mailbox, or refuses. */
export async function acceptCode(house: House, proof: Proof, code: string): Promise<void> {
  const { store } = house;
  const { email, from } = proof;
  const mailbox = mailboxOf(house, proof);
  const askedHere = await store.get(
    sql`SELECT 1 FROM mailedCode WHERE mailbox = ${mailbox} AND askedFrom = ${from}`,
  );
  const counted = countGuess(house, `${mailbox} ${from}`, code, () =>
    countCode(house, proof, code, askedHere !== undefined),
  );
  const used = await store.get<{ expiresAt: number }>(
    sql`DELETE FROM mailedCode WHERE mailbox = ${mailbox} AND hash = ${hashOf(house, code)} RETURNING expiresAt`,
  );
  if (!used) throw new Refusal(400, 'That code is not right. Check it or ask for a new one.');
  if (used.expiresAt <= clock.now()) throw new Refusal(400, USED_UP);
  for (const takeBack of counted ?? []) takeBack();
  await dropCodes(house, email);
}

/** Ends every code that was mailed to an address, and lets new ones come. */
export async function dropCodes(house: House, email: string): Promise<void> {
  for (const purpose of PURPOSES) {
    const mailbox = mailboxOf(house, { email, purpose });
    await house.store.run(sql`DELETE FROM mailedCode WHERE mailbox = ${mailbox}`);
    forgetTriesOf(house, mailbox, 'codeLetter');
  }
}
