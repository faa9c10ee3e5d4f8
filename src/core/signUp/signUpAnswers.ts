import { deleteItem, setItem } from '@/platform/storage/secureStore';
import { storedRecord } from '@/platform/storage/storedRecord';
import { request } from '../api';
import { inPlainLetters } from '../digits';
import { onSignOut } from '../session/signOutTasks';
import type { SentProfile } from './signUp';

const ANSWERS = 'zemb.signupAnswers';

interface Answers {
  email: string;
  profile: SentProfile;
}

const plain = (email: string) => inPlainLetters(email).toLowerCase();

/** For a phone that ends the app behind the letter with the code: what the form has asked is not asked again. */
export const keepAnswers = (email: string, profile: SentProfile): void => {
  setItem(ANSWERS, JSON.stringify({ email: plain(email), profile } satisfies Answers)).catch(() => {});
};

export const forgetAnswers = (): void => {
  deleteItem(ANSWERS).catch(() => {});
};
// Whoever came in otherwise has left them here, and the device may be somebody else's next.
onSignOut(forgetAnswers);

/** Whatever does not arrive is asked for once the account is in. */
export async function handInAnswers(email: string): Promise<void> {
  try {
    const answers = await storedRecord<Answers>(ANSWERS);
    if (answers?.email !== plain(email)) return;
    await request('/api/mobile/signup-profile', { method: 'POST', body: answers.profile });
    forgetAnswers();
  } catch {}
}
