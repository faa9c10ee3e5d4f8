/*
 * Bundles what the rest of the server needs from watching.
 */
import type { Area } from '../base/house';
import { seedWatching } from './demo';
import { routes } from './routes';
import { tables } from './shelf';

export const watching: Area = { tables, routes, demo: seedWatching };
