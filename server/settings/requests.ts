/** What a member asks of the staff from the settings. Both arrive in the member's thread with the support. */
import { z } from 'zod';
import { once } from '../base/once';
import { tellFor, tellSupport } from '../support';
import { command } from './command';

export const requestDeletion = command<'deleteAccount'>()(
  z.object({ confirmation: z.literal('DELETE') }),
  ({ house, viewer }) => tellFor(house, viewer, ['Please delete my account.', 'أبي أحذف حسابي.']),
);

const description = z
  .string()
  .trim()
  .min(1, 'Tell us what went wrong.')
  .max(4000, 'This report is too long.');

export const reportIssue = command<'issue'>()(
  // Only the description is the member's own.
  z.object({
    input: z.object({
      description,
      area: z.string().optional(),
      device: z.string().optional(),
      page: z.string().optional(),
    }),
  }),
  ({ house, store, viewer, attempt }, { input }) =>
    once<string>(store, attempt, (earlier) => tellSupport(house, viewer.id, input.description, earlier)),
);
