/*
 * Joins the account tables and routes into one area, and has unconfirmed sign-ups swept every
 * hour; the function that stops this also clears the counted tries of the house.
 */
import { clock, HOUR } from '../base/clock';
import type { Area } from '../base/house';
import { routes } from './account';
import { authRoutes } from './authRoutes';
import { codeTable } from './codes';
import { forgetUnconfirmed, tables } from './signup';
import { forgetTries } from './tries';

export const account: Area = {
  tables: tables + codeTable,
  routes(app, house) {
    authRoutes(app, house);
    routes(app, house);
  },
  start(house) {
    const stop = clock.every(HOUR, () => forgetUnconfirmed(house.store));
    return () => {
      stop();
      forgetTries(house);
    };
  },
};
