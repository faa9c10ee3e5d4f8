/*
 * Lets a viewer report a table, a player at it or one of its chat messages, or block a player
 * there. The table is loaded and the people at its seats are looked up first, so that a named
 * player can be checked against them. A block goes to `shutOut` and ends there, without a report.
 * The three kinds of report meet in `keep`, which stores the row before it passes the reason and
 * the person on to `tellOfReport`.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { REPORT_REASONS, ROOMS, type RoomSafetyReport } from '@/android/arcade/table/room';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { notFound, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { shutOut } from '../people/parting';
import { tellOfReport } from '../support/reports';
import { readableAt } from './chat';
import type { AtTable } from './rooms';
import { sightOf } from './roomView';
import { findTable, seatOf } from './table';

/** A report outlives its table, so it holds the words that it is about. */
export const tables = `
  CREATE TABLE tableReport (
    reporterId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    tableId TEXT NOT NULL,
    subject TEXT NOT NULL,
    reportedId TEXT REFERENCES user ON DELETE CASCADE,
    words TEXT,
    reason TEXT NOT NULL,
    createdAt TEXT NOT NULL,
    PRIMARY KEY (reporterId, tableId, subject)
  ) WITHOUT ROWID;
`;

const id = z.string().max(64);
const reason = z.enum(REPORT_REASONS);
const report = schemaOf<RoomSafetyReport>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('report_room'), reason }),
    z.object({ action: z.literal('report_player'), targetUserId: id, reason }),
    z.object({ action: z.literal('report_message'), messageId: id, reason }),
    z.object({ action: z.literal('block'), targetUserId: id }),
  ]),
);

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;
  app.post<AtTable>(`${ROOMS}/:id/safety`, async ({ viewer, params, body }) => {
    const asked = read(report, body);
    const table = await findTable(store, params.id);
    // Also by those to whom the table has closed: a block that comes first would keep them from telling of it.
    const { people } = await sightOf(store, viewer, [table]);
    // Holds for blocks and player reports alike. The map is filled from user rows, so a bot's
    // seat, which has no user id, cannot be a target.
    if ('targetUserId' in asked && (!people.has(asked.targetUserId) || asked.targetUserId === viewer.id)) {
      throw notFound('That player is not at this table.');
    }
    // Has to return before `keep` is made: a block carries no reason, and only after this branch
    // does every remaining action have one.
    if (asked.action === 'block') {
      await shutOut(house, viewer.id, asked.targetUserId);
      return { ok: true };
    }

    const keep = async (subject: string, reportedId?: string, words?: string) => {
      // The subject is the word `table`, a player's id or a message's id. Reporting the same
      // subject again replaces the viewer's earlier row, with the new reason and time, but is
      // still told of anew.
      await store.run(sql`INSERT OR REPLACE INTO tableReport
          (reporterId, tableId, subject, reportedId, words, reason, createdAt)
        VALUES (${viewer.id}, ${table.id}, ${subject}, ${reportedId}, ${words}, ${asked.reason}, ${clock.date()})`);
      await tellOfReport(house, viewer.id, {
        reason: asked.reason,
        userId: reportedId,
        about: `arcade/room/${table.id}`,
      });
    };
    if (asked.action === 'report_room') await keep('table');
    else if (asked.action === 'report_player') await keep(asked.targetUserId, asked.targetUserId);
    else {
      // A message from another table, or one that the viewer's seat may not read, is answered like
      // one that does not exist. Without a seat the viewer counts as null.
      const message = await store.get<{ senderId: string; body: string }>(sql`SELECT senderId, body
        FROM tableMessage WHERE id = ${asked.messageId} AND tableId = ${table.id}
          AND ${readableAt(seatOf(table, viewer.id)?.seatIndex ?? null)}`);
      if (!message) throw notFound('This message is no longer available.');
      await keep(asked.messageId, message.senderId, message.body);
    }
    return { ok: true };
  });
}
