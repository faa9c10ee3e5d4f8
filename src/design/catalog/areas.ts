export { core } from './core';
export { shared } from './shared';
export { timelineRows } from './timelineRows';
export { timelineSearch } from './timelineSearch';
