import { useRef, useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { useTries } from '@/core/outgoing/tries';
import { usePolling } from '@/core/time/whileShown';
import { ask } from '@/design/controls/alert';
import {
  type ArcadeRoom,
  type RoomSafetyReport,
  roomPath,
  type TableChatChannel,
  type TableChatMessage,
} from '../table/room';
import { useArcadeCopy } from '../ui';
import { offeredChannels, whisperPartner } from './channels';

const POLL_MS = 2000;

export function useTableChat(table: ArcadeRoom) {
  const { copy } = useArcadeCopy();
  const [tab, setTab] = useState<TableChatChannel>('town');
  const [messages, setMessages] = useState<TableChatMessage[] | null>(null);
  const [banner, setBanner] = useState<string | null>(null);
  // A text stays with the readers it was typed for: when a whisper ends by itself, it must not reach the town.
  const [drafts, setDrafts] = useState<Record<string, string>>({});
  const sending = useAction();
  const tries = useTries();

  const path = roomPath(table.id);
  const channels = offeredChannels(table);
  const channel = channels.includes(tab) ? tab : 'town';
  const partner = whisperPartner(table);
  const readersOf = (of: TableChatChannel) => (of === 'whisper' ? `whisper ${partner}` : of);
  const readers = readersOf(channel);
  const draft = drafts[readers] ?? '';
  const readersNow = useLatest(() => readers);
  const words = (failure: unknown) => failureMessage(failure, copy('Please try again.', 'حاول مرة ثانية.'));
  const fail = (failure: unknown) => setBanner(words(failure));
  /** What the last read failed for. The next one takes it back, and leaves standing why a message was refused. */
  const readFailure = useRef<string>(null);

  usePolling(
    async (wanted) => {
      try {
        const answer = await request<{ messages: TableChatMessage[] }>(`${path}/messages?channel=${channel}`);
        if (!wanted()) return;
        setMessages(answer.messages);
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
    if (draft) setDrafts({ ...drafts, [readers]: '', [readersOf(chosen)]: draft });
  }

  const post = (body: string) =>
    sending.run(
      async () => {
        const recipientSeat = channel === 'whisper' ? partner : undefined;
        const { message } = await tries.run((headers) =>
          request<{ message: TableChatMessage }>(`${path}/messages`, {
            method: 'POST',
            body: { channel, body, recipientSeat },
            headers,
          }),
        );
        setBanner(null);
        if (readersNow() !== readers) return;
        setMessages((held) => [...(held ?? []).filter(({ id }) => id !== message.id), message]);
      },
      { onError: (_words, failure) => fail(failure) },
    );

  async function send() {
    if (!draft.trim() || (await post(draft.trim())) !== 'done') return;
    // Whoever types fast has begun the next message already.
    const rest = (text = '') => (text.startsWith(draft) ? text.slice(draft.length) : text);
    setDrafts((held) => ({
      ...held,
      [readers]: rest(held[readers]),
      [readersNow()]: rest(held[readersNow()]),
    }));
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
    await request(`${path}/safety`, { method: 'POST', body: complaint }).then(
      () => setBanner(copy('Report sent.', 'وصلنا البلاغ.')),
      fail,
    );
  }

  function type(text: string) {
    if (!text && !sending.busy) tries.renew();
    setDrafts((held) => ({ ...held, [readers]: text }));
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
