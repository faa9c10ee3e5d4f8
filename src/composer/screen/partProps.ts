import type { PostDraft } from '../draft/postDraft';
import type { Composer, ComposerState, PartChange } from './composerStore';
import type { Terms } from './offers';

/** What every piece around the part at hand is drawn from. */
export interface PartProps {
  composer: Composer;
  state: ComposerState;
  terms: Terms;
  part: PostDraft;
  /** Changes this very part, also when another one is at hand by then. */
  edit(fields: PartChange): void;
}
