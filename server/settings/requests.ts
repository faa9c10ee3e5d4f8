import { z } from 'zod';
import { clock, DAY } from '../base/clock';
import { Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import { command } from './command';

/** What waits for a person of the house to read it. */
export const tables = `
  CREATE TABLE deletionRequest (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    createdAt TEXT NOT NULL
  );
  CREATE TABLE issueReport (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    area TEXT NOT NULL,
    description TEXT NOT NULL,
    device TEXT NOT NULL,
    page TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
`;

const REPORTS_A_DAY = 20;

export const requestDeletion = command(z.object({ confirmation: z.literal('DELETE') }), ({ store, viewer }) =>
  store.run(
    sql`INSERT OR IGNORE INTO deletionRequest (userId, createdAt) VALUES (${viewer.id}, ${clock.date()})`,
  ),
);

const label = z.string().max(100);
const description = z
  .string()
  .trim()
  .min(1, 'Tell us what went wrong.')
  .max(4000, 'This report is too long.');

export const reportIssue = command(
  z.object({ input: z.object({ area: label, description, device: label, page: label }) }),
  async ({ store, viewer }, { input }) => {
    const today = sql`(SELECT count(*) FROM issueReport
      WHERE userId = ${viewer.id} AND createdAt > ${new Date(clock.now() - DAY)})`;
    const kept =
      await store.run(sql`INSERT INTO issueReport (userId, area, description, device, page, createdAt)
      SELECT ${viewer.id}, ${input.area}, ${input.description}, ${input.device}, ${input.page}, ${clock.date()}
      WHERE ${today} < ${REPORTS_A_DAY}`);
    if (!kept)
      throw new Refusal(429, 'That is a lot of reports for one day. Please write to support instead.');
  },
);
