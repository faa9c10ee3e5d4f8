import * as areas from './areas';
import { loosePairs } from './loosePairs.generated';

export const ARABIC_BY_ENGLISH: ReadonlyMap<string, string> = new Map(
  // Of two lines for one text the earlier holds, as in the whole catalogue.
  [...Object.values(areas), loosePairs]
    .flat()
    .reverse()
    .map(([english, arabic]) => [english, arabic]),
);
