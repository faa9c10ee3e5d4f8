export { core } from './core';
export { shared } from './shared';
