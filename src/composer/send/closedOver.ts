import { paragraphs } from '@/android/offline/offerQueue';
import { discard, enqueue, flush, isQueued } from '@/android/offline/outbox';
import type { QueuedPost } from '@/android/offline/queuedPost';
import { accountGeneration } from '@/core/account';
import { request } from '@/core/api';
import { accountFolder } from '@/core/data/offlineCache';
import { hasStatus } from '@/core/failure';
import { type Arrival, SENT } from '@/core/outgoing/key';
import { announcePosted } from '@/core/posting/postEvents';
import { alert } from '@/design/controls/alert';
import type { CopyChooser } from '@/design/copy';
import { inReadersLanguage } from '@/design/readersLanguage';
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
import { seedComposer } from '../seed';
import { waiting } from './parcel';

const chooser: Pick<CopyChooser, 'copy' | 'pick'> = {
  copy: (...pair) => inReadersLanguage(pair),
  pick: inReadersLanguage,
};

/** Takes a post there that the app was closed over. Whoever calls this holds its folder. Answers whether it has moved. */
export async function moveToOutbox(userId: string, name: string, { draft, shared }: PhotoDraft) {
  // The app may have been closed between its two places.
  if (!isQueued(userId, draft.key)) {
    if (!shared || shared === true) return false;
    await enqueue(userId, waiting(draft, shared), accountGeneration());
  }
  await removePhotoDraft(userId, name);
  return true;
}

/** Lays a draft where its composer finds it. Answers the folder's name. */
async function layOpen(userId: string, { draft, more, uploads }: PhotoDraft, name = `${draft.kind}-draft`) {
  const folder = await takeFolder(userId, name, false);
  if (!folder) throw new Error('Nothing is kept here.');
  await savePhotoDraft(userId, draft, new Map(uploads), { name: folder.name, more });
  folder.release();
  return folder.name;
}

/** The outbox takes no chains and no videos: their writer hears what did not get out, and where it lies. */
async function tellMissing(userId: string, name: string, kept: PhotoDraft): Promise<void> {
  async function asArrived(part: PostDraft): Promise<PostDraft> {
    if (part.postId || !part.tried) return part;
    const { answer } = await request<Arrival>(`${SENT}?key=${encodeURIComponent(part.key)}`);
    return { ...part, postId: (answer as { postId: string } | undefined)?.postId };
  }
  const parts = await Promise.all([kept.draft, ...kept.more].map(asArrived));
  const missing = parts.filter(({ postId }) => !postId);
  if (missing.length < parts.length) announcePosted();
  if (missing.length === 0) return removePhotoDraft(userId, name);
  const [first, ...more] = parts;
  await savePhotoDraft(userId, first, new Map(kept.uploads), { name, more });
  const [, kind = first.kind] = /^(\w+)-draft/.exec(name) ?? [];
  const place = keptAt(kind as ComposerKind, name.startsWith('continues-'), chooser);
  const words = missing.map((part) => summaryOf(part, chooser));
  alert(chooser.copy('Could not post', 'ما انتشر الثوت'), paragraphs(...words, place));
}

/** Whether the thread is gone that a draft was to continue. */
async function isOrphan(name: string): Promise<boolean> {
  const [, id] = /^continues-(.+)$/.exec(name) ?? [];
  if (!id) return false;
  // The further drafts of one thread are numbered.
  const answers = [...new Set([id, id.replace(/-\d+$/, '')])].map((each) =>
    request(postPath(each)).then(
      () => false,
      (failure) => hasStatus(failure, 404),
    ),
  );
  return (await Promise.all(answers)).every(Boolean);
}

async function settle(userId: string, name: string): Promise<void> {
  // Looked at before it is held: a composer that opens just now takes up what it finds free.
  const isLeftOver = (await readPhotoDraft(userId, name))?.shared || name.startsWith('continues-');
  // An open composer, or a send that goes on, has its draft in hand.
  const release = isLeftOver && (await hold(accountFolder(userId, name)));
  if (!release) return;
  try {
    const kept = await readPhotoDraft(userId, name);
    if (!kept || (await moveToOutbox(userId, name, kept))) return;
    if (kept.shared) await tellMissing(userId, name, kept);
    else if (await isOrphan(name)) {
      await layOpen(userId, { ...kept, draft: { ...kept.draft, ...ONLY_ME } });
      await removePhotoDraft(userId, name);
    }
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

/** Gives a post that the server has refused back to its writer. Answers which composer is to open. */
export async function reopen(userId: string, { id, body, photos = [], voice }: QueuedPost, part: PostDraft) {
  const draft = { ...part, photos, voice: voice ?? null, video: null };
  const continues = body.continuesPostId as string | undefined;
  const place = continues && `continues-${continues}`;
  seedComposer({ keptIn: await layOpen(userId, { draft, more: [], uploads: [] }, place) });
  await discard(userId, id, accountGeneration());
  return { kind: part.kind, continues };
}
