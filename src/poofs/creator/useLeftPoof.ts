import { useEffect } from 'react';
import { sameAccount } from '@/core/account';
import { useLatest } from '@/core/latest';
import { postingStatus } from '@/core/posting/postingStatus';
import { useSession } from '@/core/session';
import { choose } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { CREATOR, giveUpBoof, outgoingBoofs } from '../boofCalls';

/** Offers what the app was closed over: a Poof that was finished and did not get out. */
export function useLeftPoof(): void {
  const { userId } = useSession();
  const { copy } = useCopy();

  const offer = useLatest(async (userId: string) => {
    const stays = sameAccount();
    const left = (await outgoingBoofs.at(userId, CREATOR)).filter(({ state }) => state !== 'sending');
    for (const { key } of left) {
      // The end of an account refuses its question, and the next person is not to answer the one after it.
      if (!stays()) return;
      const title = copy('Your last Poof was not sent', 'آخر بوف لك ما انرسل');
      // Going back deletes nothing.
      const answer = await choose(title, copy('Send it now?', 'نرسله الحين؟'), [
        { text: copy('Send', 'أرسل'), answer: 'send' },
        { text: copy('Not now', 'مو الحين'), style: 'cancel', answer: 'later' },
        { text: copy('Delete', 'احذف'), style: 'destructive', answer: 'delete' },
      ]);
      if (answer === 'delete') giveUpBoof(userId, key);
      if (answer !== 'send') continue;
      const pill = postingStatus.begin(copy('Sharing…', 'جاري النشر…'));
      const outcome = await outgoingBoofs.retry(userId, key);
      if (outcome.state === 'sent') pill.markSent(copy('Poof sent', 'انرسل البوف'));
      else if (outcome.state === 'dropped') pill.dismiss();
      else pill.markFailed(outcome.message);
    }
  });
  useEffect(() => {
    if (userId) void offer(userId);
  }, [userId, offer]);
}
