import * as account from './account';
import type { Area } from './house';
import * as signup from './signup';

/** Everything the server does, area by area. */
export const areas: Area[] = [signup, account];
