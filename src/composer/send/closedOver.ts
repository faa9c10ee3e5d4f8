import { paragraphs } from '@/android/offline/offerQueue';
import { enqueue, flush, isQueued } from '@/android/offline/outbox';
import { accountGeneration } from '@/core/account';
import { request } from '@/core/api';
import { accountFolder } from '@/core/data/offlineCache';
import { hasStatus } from '@/core/failure';
import { type Arrival, SENT } from '@/core/outgoing/key';
import { announcePosted } from '@/core/posting/postEvents';
import { alert } from '@/design/controls/alert';
import { copy, inReadersLanguage } from '@/design/readersLanguage';
import { hold } from '@/platform/storage/holds';
import { postPath } from '@/timeline/post';
import {
  folderNames,
  type PhotoDraft,
  readPhotoDraft,
  removePhotoDraft,
  savePhotoDraft,
  takeFolder,
} from '../draft/keptDraft';
import { type ComposerKind, ONLY_ME, type PostDraft } from '../draft/postDraft';
import { keptAt, summaryOf } from '../screen/kindTexts';
import { mayWait, waiting } from './parcel';

/** Takes a post there that the app was closed over. Whoever calls this holds its folder. Answers whether it has moved. */
export async function moveToOutbox(
  userId: string,
  name: string,
  { draft, more, shared, uploads }: PhotoDraft,
) {
  // The app may have been closed between its two places.
  if (!isQueued(userId, draft.key)) {
    if (!shared || !mayWait([draft, ...more])) return false;
    await enqueue(userId, waiting(draft, shared), accountGeneration(), uploads);
  }
  await removePhotoDraft(userId, name);
  return true;
}

async function asArrived(part: PostDraft): Promise<PostDraft> {
  if (part.postId || !part.tried) return part;
  const { answer, tried = part.tried } = await request<Arrival>(
    `${SENT}?key=${encodeURIComponent(part.key)}`,
  );
  // Changed after an earlier try, it is out with other words, or for other people: that is its writer's to decide.
  if (Number(tried) < Number(part.tried)) return part;
  return { ...part, ...(answer as { postId: string } | undefined) };
}

/** The outbox takes no chains and no videos: their writer hears what did not get out, and where it lies. */
async function tellMissing(userId: string, name: string, { draft, more, uploads }: PhotoDraft) {
  const parts = await Promise.all([draft, ...more].map(asArrived));
  const missing = parts.filter(({ postId }) => !postId);
  if (missing.length < parts.length) announcePosted();
  if (missing.length === 0) return removePhotoDraft(userId, name);
  const [first, ...others] = parts;
  await savePhotoDraft(userId, first, new Map(uploads), { name, more: others });
  const [kind] = name.split('-');
  const place = keptAt(kind as ComposerKind, kind === 'continues');
  const words = missing.map((part) => summaryOf(part, { copy, pick: inReadersLanguage }));
  alert(copy('Could not post', 'ما انتشر الثوت'), paragraphs(...words, place));
}

const isThere = (postId: string) =>
  request(postPath(postId)).then(
    () => true,
    (failure) => !hasStatus(failure, 404),
  );

/** Whether a draft was to continue a thread that is deleted. The further drafts of one thread are numbered. */
async function hasLostThread(name: string): Promise<boolean> {
  const [, thread] = /^continues-(.+)$/.exec(name) ?? [];
  return !!thread && !(await isThere(thread)) && !(await isThere(thread.replace(/-\d+$/, '')));
}

/** Lays a draft where the composer of its kind finds it. */
async function moveHome(userId: string, name: string, { draft, more, uploads }: PhotoDraft) {
  const folder = await takeFolder(userId, `${draft.kind}-draft`, false);
  if (!folder) return;
  await savePhotoDraft(userId, { ...draft, ...ONLY_ME }, new Map(uploads), { name: folder.name, more });
  folder.release();
  await removePhotoDraft(userId, name);
}

async function settle(userId: string, name: string): Promise<void> {
  // Looked at before it is held: a composer that opens just now takes up what it finds free.
  const found = await readPhotoDraft(userId, name);
  const isLost = !!found && !found.shared && (await hasLostThread(name));
  // An open composer, or a send that goes on, has its draft in hand.
  const release = (found?.shared || isLost) && (await hold(accountFolder(userId, name)));
  if (!release) return;
  try {
    const kept = await readPhotoDraft(userId, name);
    if (!kept || (await moveToOutbox(userId, name, kept))) return;
    if (kept.shared) await tellMissing(userId, name, kept);
    else if (isLost) await moveHome(userId, name, kept);
  } finally {
    release();
  }
}

/** Sees to the posts that their writers had shared when the app was closed: nobody would look for them among the drafts. */
export async function sendClosedOver(userId: string): Promise<void> {
  // What has no room in the outbox stays in its draft, and must not hold up whatever else waits.
  for (const name of folderNames(userId)) await settle(userId, name).catch(() => {});
  await flush(userId, accountGeneration());
}
