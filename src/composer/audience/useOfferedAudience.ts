import { useEffect } from 'react';
import type { Composer } from '../screen/composerStore';
import { audiencesFor, type Terms } from '../screen/offers';
import { nearestOffered } from './audiences';

/** Another kind, or a draft from earlier, may bring an audience that is not offered: it then reaches nobody new. */
export function useOfferedAudience(composer: Composer, terms: Terms): void {
  const { parts, index, busy } = composer.store.use();
  const part = parts[index];
  const isKnown = terms.config && terms.flags && !busy;
  const audience = isKnown ? nearestOffered(part.audience, audiencesFor(terms, part)) : part.audience;
  useEffect(() => {
    // Those once picked for "Selected friends" may be others than the audience left out.
    if (audience !== part.audience) composer.change(part.key, { audience, recipients: [] });
  }, [composer, part, audience]);
}
