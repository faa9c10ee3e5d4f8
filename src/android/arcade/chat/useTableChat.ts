import { useRef, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { lasting } from '@/core/data/begun';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { createTries, type Tries } from '@/core/outgoing/tries';
import { wordsAfter } from '@/core/outgoing/writing';
import { createStore } from '@/core/store';
import { usePolling } from '@/core/time/whileShown';
import { useCalls } from '@/core/wanted';
import { ask } from '@/design/controls/alert';
import { whisperPartner } from '../social/channels';
import {
  type ArcadeRoom,
  type RoomSafetyReport,
  roomPath,
  type SentTableMessage,
  type TableChatChannel,
  type TableChatMessage,
} from '../table/room';
import { useArcadeCopy } from '../ui';
import { offeredChannels } from './channels';

const POLL_MS = 2000;

/** What waits in the field while its writer looks at the board or is elsewhere. */
const begin = () => ({
  /** A text stays with the readers it was typed for: when a whisper ends by itself, it must not reach the town. */
  drafts: createStore<Record<string, string>>({}),
  /** Words for other readers, or a cheer, are no correction of what was sent without an answer. */
  tries: {} as Record<string, Tries>,
});

export function useTableChat(table: ArcadeRoom) {
  const { copy } = useArcadeCopy();
  const [tab, setTab] = useState<TableChatChannel>('town');
  const [messages, setMessages] = useState<TableChatMessage[] | null>(null);
  const [banner, setBanner] = useState<string | null>(null);
  const { drafts, tries } = lasting(`chat of table ${table.id}`, begin);
  const sending = useAction();
  const triesOf = (what: string) => (tries[what] ??= createTries());

  const path = roomPath(table.id);
  const channels = offeredChannels(table);
  const channel = channels.includes(tab) ? tab : 'town';
  const partner = whisperPartner(table);
  const readersOf = (of: TableChatChannel) => (of === 'whisper' ? `whisper ${partner}` : of);
  const readers = readersOf(channel);
  const draft = drafts.use()[readers] ?? '';
  const readersNow = useLatest(() => readers);
  const words = (failure: unknown) => failureMessage(failure, copy('Please try again.', 'حاول مرة ثانية.'));
  const fail = (failure: unknown) => setBanner(words(failure));
  /** What the last read failed for. The next one takes it back, and leaves standing why a message was refused. */
  const readFailure = useRef<string>(null);

  const reads = useCalls();

  usePolling(
    async (wanted) => {
      const isNewest = reads.begin();
      try {
        const answer = await request<{ messages: TableChatMessage[] }>(`${path}/messages?channel=${channel}`);
        if (!wanted()) return;
        if (isNewest()) setMessages(answer.messages);
        const passed = readFailure.current;
        readFailure.current = null;
        setBanner((held) => (held === passed ? null : held));
      } catch (failure) {
        if (!wanted()) return;
        readFailure.current = words(failure);
        setBanner(readFailure.current);
      }
    },
    POLL_MS,
    { subject: `${table.id} ${readers}` },
  );

  function chooseTab(chosen: TableChatChannel) {
    setMessages(null);
    setTab(chosen);
    const chosenReaders = readersOf(chosen);
    // What waits there for its own readers stays with them, and so does a secret: a look at the town must not tell it.
    if (!draft || channel !== 'town' || drafts.get()[chosenReaders]) return;
    drafts.patch({ [readers]: '', [chosenReaders]: draft });
    tries[chosenReaders] = triesOf(readers);
    delete tries[readers];
  }

  async function deliver(body: string, what = readers) {
    const recipientSeat = channel === 'whisper' ? partner : undefined;
    const { message } = await triesOf(what).run((headers) =>
      request<{ message: TableChatMessage }>(`${path}/messages`, {
        method: 'POST',
        body: { channel, body, recipientSeat } satisfies SentTableMessage,
        headers,
        again: true,
      }),
    );
    // The answer to an earlier question would take the message off the list again.
    reads.drop();
    setBanner(null);
    if (readersNow() !== readers) return;
    setMessages((held) => [...(held ?? []).filter(({ id }) => id !== message.id), message]);
  }

  const onError = (_words: string, failure: unknown) => fail(failure);
  const post = (body: string) => sending.run(() => deliver(body, body), { onError });

  /** Sent while another message is on its way, it follows that one with what then is left in the field. */
  function send() {
    if (!draft.trim()) return;
    void sending.run(
      async () => {
        const sent = drafts.get()[readers] ?? '';
        if (!sent.trim()) return;
        await deliver(sent.trim());
        const rest = (of: string) => ({ [of]: wordsAfter(drafts.get()[of] ?? '', sent) });
        drafts.patch({ ...rest(readers), ...rest(readersNow()) });
      },
      { setting: 'draft', onError },
    );
  }

  async function report({ id, body }: TableChatMessage) {
    const agreed = await ask({
      title: copy('Report this message?', 'تبلّغ عن هذي الرسالة؟'),
      message: body,
      yes: copy('Report', 'بلّغ'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    if (!agreed) return;
    const complaint: RoomSafetyReport = { action: 'report_message', messageId: id, reason: 'inappropriate' };
    await request(`${path}/safety`, { method: 'POST', body: complaint, again: true }).then(
      () => setBanner(copy('Report sent.', 'وصلنا البلاغ.')),
      (failure) => sending.fail(failure, { onError }),
    );
  }

  function type(text: string) {
    if (!text && !sending.busy) triesOf(readers).renew();
    drafts.patch({ [readers]: text });
  }

  return {
    channels,
    channel,
    chooseTab,
    messages,
    banner,
    draft,
    type,
    send,
    post,
    busy: sending.busy,
    report,
  };
}
