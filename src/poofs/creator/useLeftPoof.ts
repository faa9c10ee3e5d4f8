import { useEffect, useState } from 'react';
import { sameAccount } from '@/core/account';
import { useLatest } from '@/core/latest';
import { hasKept } from '@/core/outgoing/shelf';
import { postingStatus } from '@/core/posting/postingStatus';
import { useSession } from '@/core/session';
import { choose } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { scratchFile } from '@/platform/storage/scratch';
import { giveUpBoof, leftBoofs, outgoingBoofs, POOFS } from '../boofCalls';
import type { BegunPoof } from './begunPoof';

/**
 * Offers what the app was closed over: a Poof in the making, with which its maker goes on, or else those that were
 * finished and did not get out. Answers whether it is still looking for the first.
 */
export function useLeftPoof(goOn: (left: BegunPoof) => void): boolean {
  const { userId } = useSession();
  const { copy } = useCopy();
  const [isLooking, setLooking] = useState(() => userId !== null && hasKept(userId, POOFS));

  const offer = useLatest(async (userId: string) => {
    const stays = sameAccount();
    const left = await leftBoofs(userId);
    for (const { draft, file, isUnfinished } of left) {
      if (!isUnfinished || !draft || !file) continue;
      // One whose photo cannot be read stays, and must not keep the others from being offered.
      const photo = await outgoingBoofs.bytesOf(userId, file.uri).catch(() => null);
      if (photo) return goOn({ ...draft, photo: await scratchFile(photo, 'image/jpeg') });
    }
    setLooking(false);
    for (const { key, isUnfinished } of left) {
      if (isUnfinished) continue;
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
    if (userId)
      offer(userId)
        .catch(() => {})
        .finally(() => setLooking(false));
  }, [userId, offer]);
  return isLooking;
}
