import { sql } from '../base/sql';
import { isMourned } from '../profiles/settings';

/** The town that a person is in, as far as they say, in a query that has the table `user`. */
export const whereabouts = sql`trim(coalesce(user.travelCity, user.homeCity))`;

/** Whether the house may speak of a person: in good standing, and alive. */
export const isHere = sql`(user.birthDate IS NOT NULL AND user.restricted = 0 AND user.emailVerified = 1
  AND NOT ${isMourned(sql`user.id`)})`;
