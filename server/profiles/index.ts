import { clock, DAY, HOUR } from '../base/clock';
import type { Area } from '../base/house';
import { sql } from '../base/sql';
import { deedIndexes } from './deeds';
import { seedProfiles } from './demo';
import * as friendsList from './friendsList';
import { profilePhotos } from './photos';
import * as profile from './routes';
import { tables } from './settings';
import * as teams from './teams';

/** Whoever sends a post again may do so after months. A visit and a mark of a title come again at once or never. */
const IS_PASSING = sql`action IN ('visit', 'title')`;
const forgetPassing = () =>
  sql`DELETE FROM once WHERE ${IS_PASSING} AND createdAt < ${new Date(clock.now() - DAY)}`;

export const profiles: Area = {
  tables: `${tables} ${deedIndexes} CREATE INDEX visitKeys ON once (createdAt) WHERE ${IS_PASSING.text};`,
  routes(app, house) {
    profile.routes(app, house);
    friendsList.routes(app, house);
    teams.routes(app);
  },
  files: profilePhotos,
  demo: seedProfiles,
  start: ({ store }) => clock.every(HOUR, () => store.run(forgetPassing())),
};
