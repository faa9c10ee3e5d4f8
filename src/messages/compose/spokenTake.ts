import type { VoiceTake } from '@/media/voice/voiceSession';
import { createQueue } from '@/platform/queue';
import { newKey, outgoingMessages, type Unaddressed } from '../state/outgoingMessages';
import type { ChatSender } from './chatSender';

const messageOf = ({ uri, durationMs }: VoiceTake): Unaddressed => ({
  kind: 'voice',
  body: '',
  data: { duration: durationMs / 1000 },
  file: { uri, mime: 'audio/mp4' },
});

/**
 * What was recorded for a chat. It lies on the device until it is sent or thrown away: should the app end over it, it
 * waits in the chat as a message that was not sent.
 */
export function createSpokenTake({ hold, follow, post }: ChatSender, userId: string) {
  const key = newKey();
  const inTurn = createQueue();
  let isSent = false;
  return {
    keep: (take: VoiceTake) => inTurn(() => hold(messageOf(take), key, true)),
    drop: () => inTurn(async () => outgoingMessages.drop(userId, key)),
    /** Answers whether it has arrived. */
    send(take: VoiceTake): Promise<boolean> {
      isSent = true;
      const message = messageOf(take);
      // What was begun before would come over what is kept for the send.
      return follow(
        post(
          message,
          key,
          inTurn(async () => message),
        ),
      );
    },
    /** The place where it was recorded closes. */
    leave: () => inTurn(async () => isSent || outgoingMessages.release(key)),
  };
}

export type SpokenTake = ReturnType<typeof createSpokenTake>;
