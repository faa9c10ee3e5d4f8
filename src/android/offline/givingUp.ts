import { sameAccount } from '@/core/account';
import { request } from '@/core/api';
import { accountFolder } from '@/core/data/offlineCache';
import type { GivenUp } from '@/core/outgoing/key';
import { ask } from '@/design/controls/alert';
import { copy } from '@/design/readersLanguage';
import { files } from '@/platform/storage/files';
import { hold } from '@/platform/storage/holds';
import { deletePost } from '@/timeline/marks/marks';
import { paragraphs } from './offerQueue';

const folderOf = (userId: string) => accountFolder(userId, 'given-up');

async function settle(userId: string, key: string, words: string): Promise<void> {
  // Of several tabs one asks.
  const release = await hold(folderOf(userId) + key);
  if (!release) return;
  try {
    const isWanted = sameAccount();
    const path = `/api/mobile/posts?key=${encodeURIComponent(key)}`;
    const { postId, isThread } = await request<GivenUp>(path, { method: 'DELETE', keepalive: true });
    if (!isWanted()) return;
    const isUnwanted =
      postId !== undefined &&
      (await ask({
        title: copy('It is out already', 'هو منشور من قبل'),
        message: paragraphs(
          words,
          copy(
            'It had come through after all, and may have answers by now. Delete it?',
            'طلع إنه وصل، ويمكن عليه ردود الحين. تحذفه؟',
          ),
        ),
        no: copy('Keep it', 'خلّه'),
        yes: copy('Delete', 'حذف'),
        destructive: true,
      }));
    if (isUnwanted) await deletePost(postId, isThread);
    files.remove(folderOf(userId) + key);
  } finally {
    release();
  }
}

/** A post that its writer gives up cannot arrive any more. If it is out already, that is theirs to decide. */
export async function giveUp(userId: string, key: string, words: string): Promise<void> {
  // Without a connection the server is told later.
  await files.write(folderOf(userId) + key, words).catch(() => {});
  await settle(userId, key, words).catch(() => {});
}

/** Makes good what could not be told before. */
export async function tellGivenUp(userId: string): Promise<void> {
  for (const file of files.list(folderOf(userId))) {
    await settle(userId, file.slice(file.lastIndexOf('/') + 1), await files.readText(file));
  }
}

/** The words of the posts that the server does not know to be given up. */
export const notGivenUpYet = (userId: string): Promise<string[]> =>
  Promise.all(files.list(folderOf(userId)).map(files.readText));
