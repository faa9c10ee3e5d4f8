import { trustedSongAddress } from '@/media/songSearch';
import { read } from '@/platform/zembNative/answers';
import type { MessagePreview, OpenedMessage } from './content';
import { MessageCrypto } from './messageCrypto';
import type { ThreadMessage, ThreadSummary } from './records';

const notAsSealed = () => new Error('This message could not be opened.');

/** Opens an encrypted row. Rejects, which leaves the row locked, unless it is what the server says it is. */
export async function openMessage(
  threadId: string,
  { id, senderId, body }: Pick<ThreadMessage, 'id' | 'senderId' | 'body'>,
  withFile = true,
): Promise<OpenedMessage> {
  const answer = await read(MessageCrypto.decrypt(threadId, body, withFile));
  const { senderId: sealedBy, messageId, ...opened } = answer;
  if (sealedBy !== senderId || messageId !== id) throw notAsSealed();
  // A picture at an address of the sender's choice would tell the sender who looked, and when.
  if (opened.data && !trustedSongAddress(opened.data.artwork)) delete opened.data.artwork;
  return opened;
}

/** The same for the last message of a conversation, as the list names it. */
export async function openPreview(
  userId: string,
  { id, lastMessageId, lastMessageCiphertext = '', lastFromMe }: ThreadSummary,
): Promise<MessagePreview> {
  const answer = await read(MessageCrypto.decryptPreview(id, lastMessageCiphertext));
  const { senderId, messageId, ...preview } = answer;
  if (messageId !== lastMessageId || (senderId === userId) !== lastFromMe) throw notAsSealed();
  return preview;
}
