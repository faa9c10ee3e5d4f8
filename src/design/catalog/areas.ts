export { composerPickers } from './composerPickers';
export { core } from './core';
export { media } from './media';
export { shared } from './shared';
export { shellTour } from './shellTour';
export { sleep } from './sleep';
export { timelineRows } from './timelineRows';
export { timelineSearch } from './timelineSearch';
