/*
 * Turns a conversation script into stored rows. It gathers the members through withKeys, creates
 * the conversation, then seals and inserts the lines in order, and at the end sets how far each
 * member has read. Message ids and times are worked out before the first insert, so a line can
 * point back at another by its position. The conversation's id is returned.
 */
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { sha256 } from '@noble/hashes/sha2.js';
import { type Content, isQuiet, writeContent } from '@/messages/engine/content';
import { newMessageId, sealEnvelope, sealFile } from '@/messages/engine/envelope';
import { clock, MINUTE } from '../../base/clock';
import type { House } from '../../base/house';
import { sql } from '../../base/sql';
import { DEMO_PICTURES } from '../../files/files';
import { saveFile } from '../../files/receive';
import { attachFile } from '../attachments';
import { createConversation } from '../conversations';
import { insertMessage } from '../messages';
import { keyBetween, withKeys } from './keys';
import type { Conversation } from './script';

/**
 * Counts back from now by `ago` and every gap, then forward line by line, so the last line lands
 * exactly `ago` minutes before now. With gaps of 1, 10 and 1 and `ago` 5, the start is 17 minutes
 * back and the lines stand at 16, 6 and 5 minutes ago.
 */
function timesOf({ lines, ago = 0 }: Conversation): Date[] {
  let time = clock.now() - lines.reduce((minutes, { after = 1 }) => minutes + after, ago) * MINUTE;
  return lines.map(({ after = 1 }) => {
    time += after * MINUTE;
    return new Date(time);
  });
}

/** Stores a conversation exactly as its members' devices would have sealed it. */
export async function writeConversation(house: House, conversation: Conversation): Promise<string> {
  const { store } = house;
  const { members: usernames, lines, unread = {} } = conversation;
  const members = await Promise.all(usernames.map((username) => withKeys(store, username)));
  const threadId = await createConversation(
    store,
    members.map(({ id }) => id),
    conversation.name,
  );
  const ids = lines.map(newMessageId);
  const times = timesOf(conversation);

  async function upload(userId: string, name: string): Promise<Content['file']> {
    const content = await readFile(path.join(DEMO_PICTURES, name));
    const { sealed, seal } = await sealFile(content, async (bytes) => sha256(bytes));
    const address = await saveFile(house, userId, 'sealed', sealed);
    return { address, mime: name.endsWith('.m4a') ? 'audio/mp4' : 'image/webp', ...seal };
  }

  for (const [index, line] of lines.entries()) {
    const { kind = 'text', body = '', data, stickerUrl, forwarded } = line;
    // The line's `by` must be one of the members: otherwise there is no sender, and reading its id
    // throws.
    const sender = members[usernames.indexOf(line.by)];
    const id = ids[index];
    const quiet = isQuiet(kind);
    // Counts back from this line: at index 4, `answers: 3` gives the id at index 1. Without
    // `answers`, or with 0, the line answers nothing.
    const answered = line.answers ? ids[index - line.answers] : undefined;
    // A quiet kind names its message as `target` inside the data, any other kind as `replyTo`
    // beside it.
    const link = quiet ? { data: { ...data, target: answered } } : { data, replyTo: answered };
    const file = line.file ? await upload(sender.id, line.file) : undefined;
    // The sender is among the readers too, so the envelope also holds a copy for the one who wrote
    // it. Everything is sealed under epoch 0.
    const sealed = sealEnvelope(
      { id, threadId, senderId: sender.id, senderEpoch: 0 },
      writeContent({ kind, body, stickerUrl, forwarded, file, ...link }),
      members.map((member) => ({ userId: member.id, epoch: 0, pairKey: keyBetween(sender, member) })),
    );
    await store.run(
      insertMessage({ id, conversationId: threadId, senderId: sender.id, body: sealed, quiet }, times[index]),
    );
    if (file) await attachFile(store, id, sender.id, file.address);
    if (line.edited)
      await store.run(sql`UPDATE message SET editedAt = createdAt, editCount = 1 WHERE id = ${id}`);
    if (line.pinned)
      await store.run(sql`UPDATE conversation SET pinnedMessageId = ${id} WHERE id = ${threadId}`);
  }

  for (const [place, member] of lines.length > 0 ? members.entries() : []) {
    // The time of the last line read. Of five lines with two unread it is that of the third; with
    // all five unread the index is -1, and the empty string stands for nothing read.
    const readUpTo = times[lines.length - 1 - (unread[usernames[place]] ?? 0)] ?? '';
    // Whoever wrote a line has accepted the conversation; the others keep what the row says
    // already, and stay without a read mark if that is no.
    const accepted = sql`(accepted OR ${lines.some(({ by }) => by === usernames[place])})`;
    await store.run(sql`UPDATE conversationMember
      SET listed = 1, accepted = ${accepted}, readUpTo = iif(${accepted}, ${readUpTo}, '')
      WHERE conversationId = ${threadId} AND userId = ${member.id}`);
  }
  return threadId;
}
