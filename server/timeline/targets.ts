import { GAMES } from '../outside/games';
import { catalogue } from '../titles/catalogue';

/** The film, show or game that a post is about. */
export function findTarget(type: string, id = '') {
  if (type === 'movie' || type === 'show') return catalogue.find(type, id);
  return type === 'game' ? GAMES.find((game) => game.id === id) : undefined;
}
