// What is done to a conversation rather than sent into it.
import { z } from 'zod';
import {
  FOLLOW_UPS,
  type FollowUp,
  REPORT_REASONS,
  type ReportReason,
  type ThreadAction,
} from '@/messages/state/records';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { type Sql, sql } from '../base/sql';
import { inOneLine } from '../people/names';
import { shutOut, unfriend } from '../people/parting';
import { tellOfReport } from '../support/reports';
import { type Membership, ownNews, ownRow, requireUnblocked } from './conversations';
import { lastMessageTime, noteScreenshot, standingMessage, tellMembers, unsendMessage } from './messages';
import { signal } from './realtime';

const messageId = z.string().max(80);
const reason = z.enum(REPORT_REASONS);
const NAME_RULE = 'A group’s name has 1 to 80 characters.';

export const threadAction = schemaOf<ThreadAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('pin_message'), messageId: messageId.nullable() }),
    z.object({ action: z.literal('pin'), pinned: z.boolean() }),
    z.object({ action: z.literal('report'), reason, followUp: z.enum(FOLLOW_UPS) }),
    z.object({ action: z.literal('report_group'), reason }),
    z.object({
      action: z.literal('rename_group'),
      name: z.string().transform(inOneLine).pipe(z.string().min(1, NAME_RULE).max(80, NAME_RULE)),
    }),
    z.object({ action: z.literal('unsend'), messageId }),
    z.object({ action: z.enum(['accept_request', 'block', 'hide', 'screenshot']) }),
  ]),
);

async function pinMessage(house: House, own: Membership, id: string | null) {
  requireUnblocked(own);
  if (id !== null) await standingMessage(house.store, own, id);
  await house.store.run(sql`UPDATE conversation SET pinnedMessageId = ${id} WHERE id = ${own.id}`);
  signal(house, own.id, 'message.changed');
}

async function rename(house: House, own: Membership, name: string) {
  if (own.otherId) throw new Refusal(400, 'Only a group can be renamed.');
  await house.store.run(sql`UPDATE conversation SET name = ${name} WHERE id = ${own.id}`);
  await tellMembers(house, own);
}

async function report(house: House, own: Membership, reason: ReportReason, followUp: FollowUp) {
  await house.store.run(sql`INSERT OR IGNORE INTO conversationReport (conversationId, userId, reason, createdAt)
    VALUES (${own.id}, ${own.userId}, ${reason}, ${clock.date()})`);
  await tellOfReport(house, own.userId, { reason, userId: own.otherId, about: `chat/${own.id}` });
  if (!own.otherId) return;
  if (followUp === 'block') await shutOut(house, own.userId, own.otherId);
  else if (followUp === 'unfriend') await unfriend(house, own.userId, own.otherId);
}

async function block(house: House, own: Membership) {
  if (!own.otherId) throw new Refusal(400, 'A group cannot be blocked.');
  await shutOut(house, own.userId, own.otherId);
  signal(house, own.id, 'message.changed');
}

export function act(house: House, own: Membership, asked: ThreadAction): Promise<unknown> {
  const { store } = house;
  switch (asked.action) {
    case 'pin_message':
      return pinMessage(house, own, asked.messageId);
    case 'pin':
      return store.run(sql`UPDATE conversationMember SET pinned = ${asked.pinned} WHERE ${ownRow(own)}`);
    case 'report':
      return report(house, own, asked.reason, asked.followUp);
    case 'report_group':
      return report(house, own, asked.reason, 'none');
    case 'rename_group':
      return rename(house, own, asked.name);
    case 'unsend':
      return unsendMessage(house, own, asked.messageId);
    case 'accept_request':
      requireUnblocked(own);
      return store.run(sql`UPDATE conversationMember SET accepted = 1 WHERE ${ownRow(own)}`);
    case 'block':
      return block(house, own);
    case 'hide':
      return hide(house, own);
    case 'screenshot':
      return noteScreenshot(house, own);
  }
}

/** Takes the conversation out of the member's list. The next message lists it again. */
const hide = (house: House, own: Membership, clearedUpTo: Sql | string = own.clearedUpTo) =>
  house.store.batch([
    sql`UPDATE conversationMember SET listed = 0, pinned = 0, clearedUpTo = ${clearedUpTo} WHERE ${ownRow(own)}`,
    sql`DELETE FROM notification WHERE ${ownNews(own)}`,
  ]);

/** The same, and what came before is gone for this member. */
export const remove = (house: House, own: Membership) => hide(house, own, lastMessageTime(own.id));
