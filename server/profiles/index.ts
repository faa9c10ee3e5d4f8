import type { Area } from '../base/house';
import { seedProfiles } from './demo';
import * as friendsList from './friendsList';
import { profilePhotos } from './photos';
import * as profile from './routes';
import { tables } from './settings';
import * as teams from './teams';

export const profiles: Area = {
  tables,
  routes(app, house) {
    profile.routes(app, house);
    friendsList.routes(app, house);
    teams.routes(app);
  },
  files: profilePhotos,
  demo: seedProfiles,
};
