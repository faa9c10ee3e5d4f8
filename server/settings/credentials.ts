/*
 * Changes the email address and the password of the viewer. An address changes in steps:
 * requestEmail stores the hash of a code and mails the code, and confirmEmail either moves the
 * account or first asks the new mailbox for a second code. The pending change lives in emailChange
 * between the requests. Both a finished change of address and a new password end the other
 * sign-ins through shutOthersOut.
 */
import { createHmac, randomInt } from 'node:crypto';
import { z } from 'zod';
import { inPlainLetters, westernDigits } from '@/core/digits';
import type { EmailConfirmation } from '@/settings/accountSettings';
import { dropCodes } from '../account/codes';
import { sendLetter } from '../account/letters';
import { dropResetLinks, isOwnPassword } from '../account/password';
import { countGuess, countTry } from '../account/tries';
import { clock, MINUTE } from '../base/clock';
import { once } from '../base/once';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { isSameSecret } from '../base/viewer';
import { type Asker, command } from './command';
import { rightsOf } from './rights';

/**
 * One pending change for a user, as userId is the key. codeHash belongs to the code sent to the
 * present address, newCodeHash to the one sent to the new address; a null means that no such code
 * was sent.
 */
export const tables = `
  CREATE TABLE emailChange (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    email TEXT NOT NULL,
    codeHash TEXT,
    newCodeHash TEXT,
    expiresAt TEXT NOT NULL
  );
`;

const CODE_LIFETIME = 10 * MINUTE;
const inTime = () => new Date(clock.now() + CODE_LIFETIME);

const emailOf = async ({ store, viewer }: Asker) =>
  (await store.get<{ email: string }>(sql`SELECT email FROM user WHERE id = ${viewer.id}`))!.email;

/** Every other sign-in ends, and with it every link and code that is still on its way. */
async function shutOthersOut(asker: Asker) {
  const { house, store, viewer, sessionToken } = asker;
  // IS NOT also compares NULL: a token bound as NULL would end every session of the user, where <>
  // would end none.
  await store.batch([
    sql`DELETE FROM session WHERE userId = ${viewer.id} AND token IS NOT ${sessionToken}`,
    sql`DELETE FROM verification WHERE value = ${viewer.id}`,
  ]);
  // Read here because confirmEmail calls this before it changes the row, so the links and codes
  // dropped are those of the old address.
  const email = await emailOf(asker);
  await dropResetLinks(house, viewer.id, email);
  await dropCodes(house, email);
}

/**
 * The user's id is part of the hashed text, so the same digits give another hash for another
 * account. The table holds no readable code.
 */
const hashOf = ({ house, viewer }: Asker, code: string) =>
  createHmac('sha256', house.secret).update(`email ${viewer.id} ${code}`).digest('base64url');

/** Whoever has confirmed an address has it; a sign-up that only names it keeps nobody from it. */
async function checkFree(store: Store, email: string) {
  if (await store.get(sql`SELECT 1 FROM user WHERE email = ${email} AND emailVerified`)) {
    throw new Refusal(409, 'There is already an account with that email address.');
  }
}

/** Guessing one takes longer than anybody has tries. */
const newCode = () => String(randomInt(100_000_000)).padStart(8, '0');

/** Common slips in the names of the large mail services, and in ".com". */
const MISTYPED =
  /@(gmial|gamil|gmai|gmal|gnail|hotmial|hotmal|hotmai|outlok|yaho|iclod|icoud)\.|\.(con|cmo|ocm|comm)$/;

export const requestEmail = command<'emailRequest'>()(
  z.object({
    email: z
      .string()
      .transform(inPlainLetters)
      .pipe(z.email('That is not an email address.').max(254).toLowerCase()),
    confirmedMistype: z.boolean().default(false),
  }),
  async (asker, { email, confirmedMistype }): Promise<EmailConfirmation> => {
    const { house, store, viewer } = asker;
    if (MISTYPED.test(email) && !confirmedMistype) {
      throw new Refusal(
        422,
        'This address looks mistyped. Correct it, or choose to use it exactly as entered.',
      );
    }
    const goesToNew = (await rightsOf(store, viewer)).codeGoesToNewEmail;
    // Worked out before the once block, as the answer needs it even when that block does not run
    // again.
    const codeSentTo = goesToNew ? email : await emailOf(asker);
    // A phone sends it again by itself when its line has died: a second letter would make the first one's code wrong.
    await once(store, asker.attempt, async () => {
      countTry(house, viewer.id, 'emailAddress');
      await checkFree(store, email);
      const code = newCode();
      const hash = hashOf(asker, code);
      // Replacing the row ends the earlier request and its codes. Exactly one hash is filled: with
      // goesToNew the code proves the new mailbox and completes the change alone, otherwise it
      // proves the old one and a second code follows.
      await store.run(sql`INSERT OR REPLACE INTO emailChange (userId, email, codeHash, newCodeHash, expiresAt)
        VALUES (${viewer.id}, ${email}, ${goesToNew ? null : hash}, ${goesToNew ? hash : null}, ${inTime()})`);
      const letter = {
        to: codeSentTo,
        subject: [`Change your email address to ${email}`, `تغيير بريدك إلى ${email}`],
        secret: code,
        advice: [
          'If this was not you, somebody is signed in to your account: change your password.',
          'إذا لم تكن أنت، فقد دخل أحد إلى حسابك: غيّر كلمة مرورك.',
        ],
      } as const;
      store.afterCommit(() => sendLetter(house, letter, viewer.id));
    });
    return { codeSentTo };
  },
);

/** Asks the new mailbox for a code as well: a mistyped letter would give the account away. */
async function askNewMailbox(asker: Asker, email: string): Promise<EmailConfirmation> {
  const { house, store, viewer } = asker;
  const code = newCode();
  // codeHash stays as it is, so the first code is still recognised if it is sent again. The
  // lifetime starts anew for the second letter.
  await store.run(sql`UPDATE emailChange SET newCodeHash = ${hashOf(asker, code)}, expiresAt = ${inTime()}
    WHERE userId = ${viewer.id}`);
  const letter = {
    to: email,
    subject: ['Your code to confirm your email address', 'رمز تأكيد بريدك'],
    secret: code,
  } as const;
  store.afterCommit(() => sendLetter(house, letter, viewer.id));
  return { codeSentTo: email };
}

export const confirmEmail = command<'emailConfirm'>()(
  z.object({ code: z.string().max(40).transform(westernDigits) }),
  async (asker, { code }): Promise<EmailConfirmation> => {
    const { house, store, viewer } = asker;
    // The guess is counted before the code is compared, and taken back further down once a code
    // has matched. An expired or wrong code leaves it counted.
    const takeBack = countGuess(house, `email ${viewer.id}`, code, () =>
      countTry(house, viewer.id, 'emailCode'),
    );
    return store.transaction(async () => {
      // A change that was never asked for and one that has run out both give no row here, and so
      // the same refusal.
      const change = await store.get<{ email: string; codeHash: string | null; newCodeHash: string | null }>(
        sql`SELECT email, codeHash, newCodeHash FROM emailChange
          WHERE userId = ${viewer.id} AND expiresAt > ${clock.date()}`,
      );
      if (!change) throw new Refusal(422, 'That code has expired. Please ask for a new one.');
      const { email, codeHash, newCodeHash } = change;
      const isCode = (hash: string | null) => hash !== null && isSameSecret(hashOf(asker, code), hash);
      if (!isCode(codeHash) && !isCode(newCodeHash)) {
        throw new Refusal(422, 'That code is not right. Check it or ask for a new one.');
      }
      takeBack?.();
      // Either code may come again after a lost answer.
      if (email === (await emailOf(asker))) return {};
      // Here the code may be that of the old mailbox alone. If newCodeHash is null, the second
      // letter goes out now; if it is set, the letter went out before and the same answer is
      // repeated without another.
      if (!isCode(newCodeHash)) return newCodeHash ? { codeSentTo: email } : askNewMailbox(asker, email);
      // Asked again, as somebody may have confirmed this address since the request.
      await checkFree(store, email);
      await shutOthersOut(asker);
      // After checkFree, an account still holding this address is one that has not confirmed it.
      // It goes first, so that two accounts do not share the address. The emailChange row stays,
      // which lets a repeated code reach the empty answer above.
      await store.batch([
        sql`DELETE FROM user WHERE email = ${email}`,
        sql`UPDATE user SET email = ${email} WHERE id = ${viewer.id}`,
      ]);
      return {};
    });
  },
);

export const changePassword = command<'password'>()(
  z.object({
    currentPassword: z.string().max(1000),
    newPassword: z
      .string()
      .min(8, 'Use at least 8 characters for your password.')
      .max(128, 'That password is too long.'),
  }),
  async (asker, { currentPassword, newPassword }) => {
    const { house, store, viewer } = asker;
    const isKnown = (password: string) => isOwnPassword(house, viewer.id, password);
    // Sent again after a lost answer, the new one is theirs already.
    if (!(await isKnown(currentPassword)) && !(await isKnown(newPassword))) {
      throw new Refusal(422, 'Your current password is not right.');
    }
    // Hashed before the transaction opens, so the store is not held up by the slow work.
    const hash = await (await house.auth.$context).password.hash(newPassword);
    await store.transaction(async () => {
      await store.run(
        sql`UPDATE account SET password = ${hash} WHERE userId = ${viewer.id} AND providerId = 'credential'`,
      );
      // A change of address begun before the new password can no longer be confirmed with its
      // code.
      await store.run(sql`DELETE FROM emailChange WHERE userId = ${viewer.id}`);
      await shutOthersOut(asker);
    });
  },
);
