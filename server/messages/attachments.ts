import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { type FileKind, keepFiles } from '../files/files';

export const MAX_ATTACHMENT_BYTES = 20_000_000;

/** The encrypted photo or recording of a message. */
export const messageFiles: FileKind = {
  name: 'message',
  media: ['sealed'],
  lasts: (id) => sql`EXISTS (SELECT 1 FROM message WHERE message.id = ${id} AND NOT isUnsent)`,
  seenBy: (viewer, id) => sql`EXISTS (SELECT 1 FROM message JOIN conversationMember USING (conversationId)
    WHERE message.id = ${id} AND userId = ${viewer.id})`,
};

export const attachFile = (store: Store, messageId: string, senderId: string, address: string) =>
  keepFiles(store, messageFiles, { id: messageId, ownerId: senderId }, [address]);
