import type { OutgoingMessage } from '../state/outgoingMessages';
import { bodyOf, type ChatMessage, canBeEdited } from '../thread/chatMessage';
import type { ThreadState } from '../thread/threadStore';
import type { PhotoFile } from './attachedPhotos';
import type { ComposerState } from './desk';

/** A chat with what was written in it and did not get out, now or before the app was closed. */
export interface Situation {
  chat: Pick<ThreadState, 'loading' | 'messages' | 'thread'>;
  onTheirWay: readonly OutgoingMessage[];
  composer: Pick<ComposerState, 'draft' | 'returned' | 'back' | 'editing' | 'photos'>;
  /** The keys of messages that have had their chance to go back to where they were written. */
  offered: ReadonlySet<string>;
  now: number;
}

export type Step =
  /** Another tab has seen to the words that came back into the field of each, or has sent the photo in the strip of each. */
  | { do: 'emptyField' }
  | { do: 'takeOutPhoto'; key: string }
  /**
   * The message has arrived all the same, or later words for what it edits wait as well. What was added to its words in
   * the field edits it.
   */
  | { do: 'forget'; message: OutgoingMessage; editing?: ChatMessage }
  /** The words in the field are for another message than they were, or for a new one. */
  | { do: 'turnField'; editing?: ChatMessage }
  /** Words and photos go back to where they were written. All else waits above the field, see `Unsent`. */
  | { do: 'giveBackWords'; message: OutgoingMessage; editing?: ChatMessage }
  | { do: 'giveBackPhoto'; key: string; file: PhotoFile };

function stepWith(message: OutgoingMessage, situation: Situation): Step | undefined {
  const { chat, onTheirWay, composer, offered, now } = situation;
  const { key, state, draft, isCorrected } = message;
  if (state === 'sending') return undefined;
  // On a slow line an edit can be corrected before it has failed.
  const isNewer = ({ createdAt, draft: { edits } }: OutgoingMessage) =>
    edits !== undefined && edits === draft.edits && createdAt > message.createdAt;
  if (onTheirWay.some(isNewer)) return { do: 'forget', message };
  const there = chat.messages.find(({ id }) => id === (draft.edits ?? key));
  const mayEdit = there?.opened !== undefined && canBeEdited(there, now);
  // An edit that has had no answer may have been in time.
  const takesWords = draft.edits && state !== 'refused' ? there?.opened : mayEdit;
  const hasOtherWords = draft.kind === 'text' && (draft.edits !== undefined || isCorrected);
  // Another device may have corrected or unsent it since, which stays so. Other words from here are not lost with it.
  if (there && (!hasOtherWords || there.opened?.body === draft.body))
    return { do: 'forget', message, editing: mayEdit ? there : undefined };

  // Earlier words of the message may have arrived, which were corrected meanwhile.
  const editing = takesWords ? there : undefined;
  if (composer.returned === key)
    return there && composer.editing?.id !== editing?.id ? { do: 'turnField', editing } : undefined;
  if (!chat.thread?.canSend || offered.has(key) || (draft.edits && !there)) return undefined;
  if (draft.kind === 'photo' && draft.file) return { do: 'giveBackPhoto', key, file: draft.file };
  return draft.kind === 'text' && !draft.forwards ? { do: 'giveBackWords', message, editing } : undefined;
}

/** The first thing to do, if any. It changes the situation, and with it what follows. */
export function nextStep(situation: Situation): Step | undefined {
  const { chat, onTheirWay, composer, now } = situation;
  const { draft, returned, back, editing, photos } = composer;
  if (chat.loading) return undefined;
  const sentElsewhere = (key?: string) =>
    !key || onTheirWay.some((held) => held.key === key)
      ? undefined
      : chat.messages.find(({ id }) => id === key);

  // Another tab sends them by now, corrected or not, or has thrown them away.
  const waits = onTheirWay.some(({ key, state }) => key === returned && state !== 'sending');
  if (back !== undefined && draft === back && !waits) return { do: 'emptyField' };
  const sent = editing ? undefined : sentElsewhere(returned);
  if (sent && bodyOf(sent) === draft) return { do: 'emptyField' };
  if (sent?.opened && canBeEdited(sent, now)) return { do: 'turnField', editing: sent };
  for (const { key } of photos) if (key && sentElsewhere(key)) return { do: 'takeOutPhoto', key };
  // What was being written has the field before what has failed.
  const halfWritten = onTheirWay.filter(({ isUnfinished }) => isUnfinished);
  for (const message of new Set([...halfWritten, ...onTheirWay])) {
    const step = stepWith(message, situation);
    if (step) return step;
  }
  return undefined;
}
