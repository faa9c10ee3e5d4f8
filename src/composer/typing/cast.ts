import { searchable } from '@/core/searchable';

export interface CastMember {
  character: string;
  /** The actor's. */
  name: string;
}

const SUGGESTED = 6;

/** The roles that fit what is typed; none once a role stands there in full. */
export function matchingCast(cast: readonly CastMember[], typed: string): CastMember[] {
  if (cast.some(({ character }) => character === typed)) return [];
  return cast
    .filter(({ character, name }) => searchable(`${character} ${name}`).includes(searchable(typed)))
    .slice(0, SUGGESTED);
}
