/*
 * Joins the tables, routes, photos and demo of the Poofs into one area, and tidies up after them
 * every minute once started.
 */
import { clock, MINUTE } from '../base/clock';
import type { Area, House } from '../base/house';
import { sql } from '../base/sql';
import { boofPhotos, forgetPast, isActive, removeBoofs, tables } from './boofs';
import * as demo from './demo';
import * as posting from './posting';
import * as replies from './replies';
import * as viewing from './viewing';

async function tidy(house: House) {
  // Comes before `forgetPast`, which clears the captions that this has just copied to `pastBoof`
  // in the same round.
  await removeBoofs(house, sql`NOT ${isActive()}`);
  await forgetPast(house.store);
  await demo.renewDemo(house);
}

export const poofs: Area = {
  tables: tables + demo.tables,
  routes(app, house) {
    for (const part of [posting, viewing, replies]) part.routes(app, house);
  },
  files: [boofPhotos],
  demo: demo.seedPoofs,
  async start(house) {
    await house.store.note(replies.forgetOldWords);
    return clock.everyFromNow(MINUTE, () => tidy(house));
  },
};
