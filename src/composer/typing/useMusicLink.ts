/*
 * Finds a music link in a part's text, resolves it after a pause and turns it into a song. The
 * link is derived from the body on each render. For a thought the answer is kept in state and
 * returned as an offer, while for a listening post without a song it goes straight into the draft.
 */
import { useEffect, useState } from 'react';
import { extractMusicUrl } from '@/core/links/musicLinks';
import { askAfterPause } from '@/core/time/debounce';
import type { PostDraft } from '../draft/postDraft';
import type { ComposeSelection } from '../draft/selection';
import type { Composer } from '../screen/composerStore';
import { resolveShare, songSelection } from '../share/shareResolution';
import { withoutLink } from './captionEdits';

const PAUSE_MS = 350;

export interface SongOffer {
  song: ComposeSelection;
  attach(): void;
  dismiss(): void;
}

/** Watches the text for a link to a song. A listening post takes the song at once; a thought is offered it. */
export function useMusicLink({ change, turnInto }: Composer, part: PostDraft): SongOffer | null {
  const { key, kind, body, selected } = part;
  const [resolved, setResolved] = useState<{ link: string; song: ComposeSelection }>();
  // Holds links rather than a flag, so a dismissed link stays quiet while a different one can
  // still be offered.
  const [dismissed, setDismissed] = useState<readonly string[]>([]);

  const found = kind === 'thought' || (kind === 'listening' && !selected) ? extractMusicUrl(body) : null;
  const link = found && !dismissed.includes(found) ? found : null;
  // Comparing with the present link withdraws an offer as soon as its link is edited or deleted.
  const offered = kind === 'thought' && resolved?.link === link ? resolved : undefined;

  useEffect(() => {
    // The body is a dependency, so this effect runs again with each keystroke. Without the check
    // on offered, typing on after an answer would resolve the same link again.
    if (!link || offered) return;
    return askAfterPause(
      PAUSE_MS,
      (signal) => resolveShare({ url: link }, signal),
      (answer) => {
        if (answer.kind !== 'listening' || !answer.media) return;
        const song = songSelection(answer.media);
        if (kind === 'thought') setResolved({ link, song });
        else change(key, { selected: song, body: withoutLink(body, link) });
      },
    );
  }, [change, key, kind, body, link, offered]);

  if (!offered) return null;
  return {
    song: offered.song,
    attach() {
      change(key, { body: withoutLink(body, offered.link) });
      turnInto(key, 'listening', offered.song);
    },
    dismiss: () => setDismissed([...dismissed, offered.link]),
  };
}
