/*
 * Joins the timeline's modules into one area: registers their routes, hands over tables, files and
 * demo, and mends stored data at the start before the hourly emptying is set up.
 */
import { clock, HOUR } from '../base/clock';
import type { Area } from '../base/house';
import * as compose from './compose';
import { emptyDeleted } from './deletionRecord';
import { seedTimeline } from './demo';
import * as feed from './feed';
import * as heldRows from './heldRows';
import { keepFindable, openOldJoinings } from './joining';
import * as moments from './moments';
import * as postActions from './postActions';
import { postPhotos, postRecordings } from './postFiles';
import { readyWords, tables } from './posts';
import * as sending from './sending';
import * as suggestions from './suggestions';

export const timeline: Area = {
  tables,
  routes(app, house) {
    for (const part of [feed, heldRows, postActions, compose, sending, suggestions, moments])
      part.routes(app, house);
  },
  files: [postPhotos, postRecordings],
  demo: seedTimeline,
  async start({ store }) {
    // Goes before `keepFindable`, which copies the audience of deleted joining posts and so finds
    // the old ones already opened.
    await openOldJoinings(store);
    await keepFindable(store);
    await readyWords(store);
    await moments.mendOldNaps(store);
    return clock.every(HOUR, () => emptyDeleted(store));
  },
};
