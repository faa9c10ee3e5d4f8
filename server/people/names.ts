import { sql } from '../base/sql';

/** What a person is called on screen, in a query that has the table `user`. */
export const shownName = sql`coalesce(nullif(user.displayName, ''), user.name)`;
