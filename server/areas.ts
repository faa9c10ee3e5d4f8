import * as account from './account';
import * as design from './design';
import type { Area } from './house';
import * as notices from './notices';
import * as outside from './outside';
import * as people from './people';
import * as places from './places';
import * as push from './push';
import * as settings from './settings';
import * as signup from './signup';
import * as sitePages from './sitePages';
import * as stickers from './stickers';
import * as compose from './timeline/compose';
import * as feed from './timeline/feed';
import * as moments from './timeline/moments';
import * as postActions from './timeline/postActions';
import * as posts from './timeline/posts';
import * as suggestions from './timeline/suggestions';
import * as uploads from './uploads';

/** Everything the server does, area by area. */
export const areas: Area[] = [
  people,
  signup,
  account,
  settings,
  push,
  design,
  notices,
  uploads,
  sitePages,
  posts,
  feed,
  postActions,
  compose,
  suggestions,
  moments,
  stickers,
  places,
  outside,
];
