import type { Area } from '../base/house';
import * as changes from './changes';
import * as commentActions from './commentActions';
import { commentPhotos } from './comments';
import { seedConversations } from './demo';
import * as detail from './detail';
import * as place from './place';
import * as readers from './readers';
import * as social from './social';
import { tables } from './tables';

/** One post, opened: its chain, comments, votes and poll, and what its author and readers can do with it. */
export const post: Area = {
  tables,
  routes(app, house) {
    for (const part of [detail, changes, commentActions, social, place, readers]) part.routes(app, house);
  },
  files: [commentPhotos],
  demo: seedConversations,
};
