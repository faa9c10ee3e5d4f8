/*
 * Collects the SVG sources of the demo's pictures in one table, drawing scenes and portraits here
 * and taking the others ready made.
 */
import { portrait } from '../../../server/titles/art/portrait';
import { POSTERS } from './covers';
import { PORTRAITS } from './portraits';
import { PROFILE_COVERS } from './profileCovers';
import { SCENES } from './scenes';
import { STICKERS } from './stickers';

/**
 * Puts the folder before each name, so equal names in different folders do not overwrite each
 * other.
 */
const named = <Value>(folder: string, from: Record<string, Value>, draw: (value: Value) => string) =>
  Object.fromEntries(Object.entries(from).map(([name, value]) => [`${folder}/${name}`, draw(value)]));

/** Every picture by its file name. */
export const PICTURES: Record<string, string> = {
  ...named('posts', SCENES, ([scene, width, height]) => scene(width, height)),
  ...named('people', PORTRAITS, portrait),
  ...PROFILE_COVERS,
  ...POSTERS,
  ...STICKERS,
};
