import { useCopy } from '@/design/copy';
import { WordsToCopy } from '@/design/states/WordsToCopy';
import { TapSubject } from '@/platform/touch/secondTap';
import { type OutgoingMessage, useMessagesOnTheirWay } from '../state/outgoingMessages';
import { messageSummary } from '../thread/chatMessage';
import { QuoteBar } from '../thread/QuoteBar';
import { mayDeleteRecording } from './askForRecording';
import type { ChatComposer } from './chatComposer';

/** The messages that could not be sent and found no place in the field or the strip: each goes again, or away. */
export function Unsent({ composer }: { composer: ChatComposer }) {
  const { copy } = useCopy();
  const { chat, userId, retry, discard, store } = composer;
  const { returned, aside, photos } = store.use();
  const canSend = chat.store.use().thread?.canSend;
  // Without a field and a strip, all stand here.
  const elsewhere = canSend ? [returned, aside?.returned, ...photos.map(({ key }) => key)] : [];
  function heading({ state, failure }: OutgoingMessage): string {
    if (!canSend) return copy('Not sent', 'ما انرسلت');
    if (state === 'refused' && failure) return failure.message;
    return copy('Not sent. Tap to try again', 'ما انرسلت. اضغط للمحاولة مرة ثانية');
  }
  async function remove(message: OutgoingMessage) {
    if (message.draft.kind !== 'voice' || (await mayDeleteRecording(copy))) discard(message);
  }
  const unsent = useMessagesOnTheirWay(userId, chat.id).filter(
    ({ state, key }) => state !== 'sending' && !elsewhere.includes(key),
  );
  return (
    // They stand on the field: as one comes or goes below, the others move.
    <TapSubject value={unsent.map(({ key }) => key).join()}>
      {unsent.map((message) => (
        <QuoteBar
          key={message.key}
          heading={heading(message)}
          summary={messageSummary({ opened: message.draft })}
          onPress={canSend ? () => retry(message) : undefined}
          closeLabel={copy('Delete', 'حذف')}
          onClose={() => remove(message)}
        />
      ))}
    </TapSubject>
  );
}

/** What was being written when the chat closed. */
export const LeftWords = ({ composer }: { composer: ChatComposer }) => (
  <WordsToCopy>{composer.store.use().draft}</WordsToCopy>
);
