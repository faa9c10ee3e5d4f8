import { useEffect, useRef, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { lasting } from '@/core/data/begun';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { KEY_HEADER, TRY_HEADER } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { createTries, type Tries } from '@/core/outgoing/tries';
import { createWriting, WORDS } from '@/core/outgoing/writing';
import { useSession } from '@/core/session';
import { usePolling } from '@/core/time/whileShown';
import { useCalls } from '@/core/wanted';
import { ask } from '@/design/controls/alert';
import { isEvilHere, whisperPartner } from '../social/channels';
import {
  type ArcadeRoom,
  type RoomSafetyReport,
  roomPath,
  type SentTableMessage,
  type TableChatChannel,
  type TableChatMessage,
} from '../table/room';
import { useArcadeCopy } from '../ui';
import { channelShown, offeredChannels } from './channels';

const POLL_MS = 2000;

interface Said {
  message: TableChatMessage;
}

const say = (path: string, body: object, headers: Record<string, string>) =>
  request<Said>(path, { method: 'POST', body, headers, again: true });

/** What was said at tables and the server does not have yet. */
const unsaid = createOutgoing<string, Said>('table-talk', {
  send: ({ key, path, body, attempt = '' }) => say(path, body, { [KEY_HEADER]: key, [TRY_HEADER]: attempt }),
});

export function useTableChat(
  table: ArcadeRoom,
  tab: TableChatChannel,
  setTab: (tab: TableChatChannel) => void,
) {
  const { copy } = useArcadeCopy();
  const partner = whisperPartner(table);
  const [messages, setMessages] = useState<TableChatMessage[] | null>(null);
  const [banner, setBanner] = useState<string | null>(null);
  const { userId } = useSession();
  const sending = useAction();

  const path = roomPath(table.id);
  const channels = offeredChannels(table);
  const channel = channelShown(table, tab);
  const readersOf = (of: TableChatChannel) => (of === 'whisper' ? `whisper ${partner}` : of);
  const readers = readersOf(channel);
  /** A text stays with the readers it was typed for: when a whisper ends by itself, it must not reach the town. */
  const writingFor = (whom: string) => {
    const place = `${table.id} ${whom}`;
    return lasting(`talk at ${place}`, () => createWriting(unsaid, userId ?? '', place, WORDS));
  };
  const writing = writingFor(readers);
  const draft = writing.store.use();
  const readersNow = useLatest(() => readers);
  const isOpen = (of: TableChatChannel) => of !== 'evil' || isEvilHere(table);
  /** What they know would end the secrets of a town that plays on. */
  const onlyReads = table.status === 'playing' && table.state.myAlive === false;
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

  useEffect(() => writing.open(() => setBanner(null)), [writing]);

  function chooseTab(chosen: TableChatChannel) {
    setMessages(null);
    setTab(chosen);
    const other = writingFor(readersOf(chosen));
    // What waits there for its own readers stays with them, and so does a secret: a look at the town must not tell it.
    if (!draft || channel !== 'town' || !isOpen(chosen) || other.store.get()) return;
    writing.change('');
    other.change(draft);
  }

  const written = (body: string): SentTableMessage => ({
    channel,
    body,
    recipientSeat: channel === 'whisper' ? partner : undefined,
  });

  function show({ message }: Said) {
    // The answer to an earlier question would take the message off the list again.
    reads.drop();
    setBanner(null);
    if (readersNow() !== readers) return;
    setMessages((held) => [...(held ?? []).filter(({ id }) => id !== message.id), message]);
  }

  const onError = (_words: string, failure: unknown) => fail(failure);

  /** A cheer without an answer is the same one when it is tapped again. */
  function post(cheer: string) {
    const tries = lasting<Tries>(`${cheer} at ${table.id}`, createTries);
    const body = written(cheer);
    void sending.run(async () => show(await tries.run((headers) => say(`${path}/messages`, body, headers))), {
      onError,
    });
  }

  /** Sent while another message is on its way, it follows that one. */
  function send() {
    const words = writing.store.get().trim();
    if (!words) return;
    writing.send({ path: `${path}/messages`, body: { ...written(words) } }).then(
      (said) => said && show(said),
      (failure) => sending.fail(failure, { onError }),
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

  return {
    channels,
    channel,
    /** Whether the viewer may write there. */
    isOpen: isOpen(channel) && !onlyReads,
    onlyReads,
    chooseTab,
    messages,
    banner,
    draft,
    isSending: writing.useIsSending(),
    type: writing.change,
    send,
    post,
    busy: sending.busy,
    report,
  };
}
