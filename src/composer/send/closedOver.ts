import { enqueue, flush } from '@/android/offline/outbox';
import { accountGeneration } from '@/core/account';
import { accountFolder } from '@/core/data/offlineCache';
import { arrivalOf } from '@/core/outgoing/deliver';
import { hold } from '@/platform/storage/holds';
import { folderNames, readPhotoDraft, removePhotoDraft } from '../draft/keptDraft';
import { draftsRemove } from '../draft/savedDrafts';
import { waiting } from './parcel';

/** Moves a post to the outbox if the app was closed over its sending. */
async function moveShared(userId: string, name: string, generation: number): Promise<boolean> {
  // Looked at before it is held: a composer that opens just now takes up what it finds free.
  if (!(await readPhotoDraft(userId, name))?.shared) return false;
  // An open composer, or a send that goes on, has its draft in hand.
  const release = await hold(accountFolder(userId, name));
  if (!release) return false;
  try {
    const kept = await readPhotoDraft(userId, name);
    if (!kept?.shared) return false;
    // An earlier try may have come through before its words were corrected: then these take their place.
    const hasArrived = !kept.draft.isCorrected && (await arrivalOf(kept.draft.key)).hasArrived;
    if (!hasArrived) await enqueue(userId, waiting(kept.draft, kept.shared), generation);
    await removePhotoDraft(userId, name);
    // What an earlier failure had put aside.
    draftsRemove(userId, kept.draft.key).catch(() => {});
    return !hasArrived;
  } finally {
    release();
  }
}

/** Sends the posts that their writers had shared when the app was closed: nobody would look for them among the drafts. */
export async function sendClosedOver(userId: string): Promise<void> {
  const generation = accountGeneration();
  let isAnyMoved = false;
  for (const name of folderNames(userId)) {
    // What has no room in the outbox stays in its draft, and must not hold up whatever else waits.
    isAnyMoved = (await moveShared(userId, name, generation).catch(() => false)) || isAnyMoved;
  }
  if (isAnyMoved) await flush(userId, generation);
}
