import { account } from './account';
import { arcade } from './arcade';
import type { Area } from './base/house';
import { design } from './design';
import { files } from './files';
import { lounge } from './lounge';
import { messages } from './messages';
import { notices } from './notices';
import { notifications } from './notifications';
import { occasions } from './occasions';
import { outside } from './outside';
import { people } from './people';
import { places } from './places';
import { poofs } from './poofs';
import { post } from './post';
import { profiles } from './profiles';
import { push } from './push';
import { releases } from './releases';
import { settings } from './settings';
import { site } from './site';
import { status } from './status';
import { stickers } from './stickers';
import { support } from './support';
import { team } from './team';
import { timeline } from './timeline';
import { titles } from './titles';
import { watching } from './watching';

/** Everything the server does. The demo is filled in this order. */
export const areas: Area[] = [
  // Who is here.
  account,
  people,
  settings,
  push,
  files,

  // What they do.
  timeline,
  post,
  stickers,
  places,
  arcade,
  messages,
  profiles,
  lounge,
  poofs,
  watching,
  notifications,
  occasions,

  // What stands around the app.
  design,
  notices,
  support,
  team,
  status,
  releases,
  site,
  outside,
  titles,
];
