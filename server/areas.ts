import { account } from './account';
import { arcade } from './arcade';
import type { Area } from './base/house';
import { design } from './design';
import { files } from './files';
import { messages } from './messages';
import { notices } from './notices';
import { notifications } from './notifications';
import { outside } from './outside';
import { people } from './people';
import { places } from './places';
import { poofs } from './poofs';
import { post } from './post';
import { profiles } from './profiles';
import { push } from './push';
import { settings } from './settings';
import { site } from './site';
import { stickers } from './stickers';
import { timeline } from './timeline';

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
  poofs,
  notifications,

  // What stands around the app.
  design,
  notices,
  site,
  outside,
];
