import type { House } from '../base/house';
import { sql } from '../base/sql';
import { readsArabic } from '../settings/settings';

type Both = readonly [english: string, arabic: string];

interface Note {
  to: string;
  subject: Both;
  /** The code, link or answer that it is about. */
  secret: string;
  /** What to do if somebody else asked for it. */
  advice?: Both;
}

const IGNORE: Both = [
  'If you did not ask for this, ignore it and give it to nobody.',
  'إذا لم تطلب هذا فتجاهله، ولا تعطه أحدًا.',
];

/** Writes to the account of this address, or to `readerId`, in the language that its owner reads. */
export async function sendLetter(
  { store, outbox }: House,
  { to, subject, secret, advice = IGNORE }: Note,
  readerId?: string,
): Promise<void> {
  const reader = await store.get<{ id: string; locale: string }>(
    readerId
      ? sql`SELECT id, locale FROM user WHERE id = ${readerId}`
      : sql`SELECT id, locale FROM user WHERE email = ${to}`,
  );
  const language = reader && (await readsArabic(store, reader)) ? 1 : 0;
  outbox.send({ to, subject: subject[language], secret, advice: advice[language] });
}
