import { sameAccount } from '@/core/account';
import { createQueue } from '@/platform/queue';
import {
  keepCorrected,
  messagesOnTheirWay,
  newKey,
  outgoingMessages,
  type Unaddressed,
} from '../state/outgoingMessages';
import type { AttachedPhotos } from './attachedPhotos';
import type { ChatField, Words } from './chatField';
import type { ChatSender } from './chatSender';
import type { Desk } from './desk';

/**
 * Writes down what stands in a composer, for the app may end once its writer has turned away. Until then nobody else finds
 * it there: half a message is no message that failed.
 */
export function createKeeping(desk: Desk, sender: ChatSender, field: ChatField, photos: AttachedPhotos) {
  const { userId, store } = desk;
  const isHere = sameAccount();
  const inTurn = createQueue();
  const look = () => outgoingMessages.at(userId, desk.chat.id);

  const isWanted = (key: string) => {
    const { returned, aside } = store.get();
    return [returned, aside?.returned, ...messagesOnTheirWay(desk.chat.id).map((each) => each.key)].includes(
      key,
    );
  };

  async function keepWords(
    { draft: body, returned, replying }: Words,
    name: (key: string) => void,
    edit?: Pick<Unaddressed, 'edits' | 'replyTo'>,
  ): Promise<void> {
    if (body.trim() === '') return;
    const before = outgoingMessages.held(desk.chat.id).find(({ key }) => key === returned);
    const content = { ...before?.draft, kind: 'text' as const, body, replyTo: replying?.id, ...edit };
    if (JSON.stringify(before?.draft) === JSON.stringify(content)) return;
    const key = returned ?? newKey();
    name(key);
    const hasFailed = before && !before.isUnfinished;
    // Tapped again above the field, it is already going out as it was.
    if (hasFailed && before.state === 'sending') return;
    if (hasFailed) await keepCorrected(before, content);
    else await sender.hold(content, key, true);
    // Meanwhile it has arrived or was thrown away, or its writer has signed out.
    if (!isWanted(key) || !isHere()) outgoingMessages.drop(userId, key);
  }

  async function keep() {
    // Nothing stays of somebody who signs out.
    if (!isHere()) return;
    const { editing, aside, ...words } = store.get();
    const edit = editing && { edits: editing.id, replyTo: editing.opened?.replyTo };
    await Promise.all([
      aside && keepWords(aside, (returned) => store.patch({ aside: { ...aside, returned } })),
      (!edit || field.isRewriting()) && keepWords(words, (returned) => store.patch({ returned }), edit),
    ]);
    await look();
  }

  // A phone may take long over a photo, for which later words do not wait.
  return () =>
    inTurn(keep)
      .then(photos.keep)
      .then(look)
      .catch(() => {});
}
