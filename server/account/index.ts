import type { Area } from '../base/house';
import { routes } from './account';
import { authRoutes } from './authRoutes';
import { tables } from './signup';

export const account: Area = {
  tables,
  routes(app, house) {
    authRoutes(app, house.auth);
    routes(app, house);
  },
};
