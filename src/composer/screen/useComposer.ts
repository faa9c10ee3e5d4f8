import { useEffect, useRef, useState } from 'react';
import { playChooserOpen } from '@/core/audio/sounds';
import { useFeatureFlags } from '@/core/data/features';
import { useRemote } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { COMPOSE_TERMS, TERMS_COPY } from '@/core/posting/composeTerms';
import { useGoBack } from '@/core/shell/goBack';
import { tellRoom } from '@/media/pickMedia';
import { useOfferedAudience } from '../audience/useOfferedAudience';
import type { ComposeConfig, ComposerKind } from '../draft/postDraft';
import { takeComposerSeed, waitingSeed } from '../seed';
import { addLatePhotos, makeMediaReady } from '../send/pick';
import { createSender } from '../send/sender';
import { createUnsentPost } from '../send/unsentPost';
import { type Composer, createComposer, type Opening } from './composerStore';
import { photoLimit, type Terms } from './offers';

/** Asks anew with every change of kind, and does with the last answer when there is no connection. */
function useComposeConfig({ userId, store, set }: Composer, kind: ComposerKind) {
  const { data, error, loading, reload } = useRemote<ComposeConfig>(COMPOSE_TERMS, undefined, {
    userId,
    name: TERMS_COPY,
  });
  const askedFor = useRef(kind);
  useEffect(() => {
    if (askedFor.current !== kind) void reload();
    askedFor.current = kind;
  }, [kind, reload]);
  useEffect(() => {
    if (!error) return;
    set({ error });
    return () => {
      // Nobody is to read on that the terms are missing once they are there.
      if (store.get().error === error) set({ error: '' });
    };
  }, [error, set, store]);
  return { config: data, isAwaited: loading && !data };
}

/** A composer for as long as its screen stands, with its photo draft, its sender and the server's terms. */
export function useComposer(opening: Omit<Opening, 'seed'>) {
  const goBack = useGoBack();
  const [{ composer, unsent, sender }] = useState(() => {
    const composer = createComposer({ ...opening, seed: waitingSeed() });
    const unsent = createUnsentPost(composer);
    return { composer, unsent, sender: createSender(composer, unsent, goBack) };
  });
  useEffect(() => {
    takeComposerSeed();
    playChooserOpen();
  }, []);
  useEffect(() => unsent.open(), [unsent]);
  useEffect(() => sender.open(), [sender]);
  useEffect(() => makeMediaReady(composer, unsent.keepQuietly), [composer, unsent]);

  const state = composer.store.use();
  const { config, isAwaited } = useComposeConfig(composer, state.parts[state.index].kind);
  const terms: Terms = { config, isAwaited, flags: useFeatureFlags(), continues: composer.continues };
  useOfferedAudience(composer, terms);
  const addLate = useLatest(() => addLatePhotos(composer, terms));
  useEffect(() => {
    // Without the terms there would be room for one photo, and for no video.
    if (config) void unsent.whenRestored().then(addLate);
  }, [config, unsent, addLate]);

  // Another app can hand over more photos than a post holds.
  const { key, photos } = state.parts[0];
  const limit = config ? photoLimit(terms) : photos.length;
  useEffect(() => {
    if (photos.length <= limit) return;
    composer.change(key, { photos: photos.slice(0, limit) });
    tellRoom(limit);
  }, [composer, key, photos, limit]);

  return { composer, unsent, send: sender.send, state, terms };
}
