import type { Area } from '../base/house';
import { routes } from './account';
import { authRoutes } from './authRoutes';
import { codeTable } from './codes';
import { tables } from './signup';
import { forgetTries } from './tries';

export const account: Area = {
  tables: tables + codeTable,
  routes(app, house) {
    authRoutes(app, house);
    routes(app, house);
  },
  start: (house) => () => forgetTries(house),
};
