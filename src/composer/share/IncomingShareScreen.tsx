import { useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import type { ShareParams } from '@/core/links/shareParams';
import { postingStatus } from '@/core/posting/postingStatus';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useGoBack } from '@/core/shell/goBack';
import { askAfterPause } from '@/core/time/debounce';
import { alert } from '@/design/controls/alert';
import { Loading } from '@/design/controls/Loading';
import { inReadersLanguage } from '@/design/readersLanguage';
import { NO_PICTURE } from '@/platform/media/libraryTypes';
import { seedComposer } from '../seed';
import { type ShareTarget, targetOfShare } from './incomingShare';
import { QuickMusicShareCard } from './QuickMusicShareCard';

interface IncomingShareProps extends ShareParams {
  /** Its song is out or on its way: the card tells its address so, for a reload. */
  isPosted: boolean;
}

/** Stands for as long as it takes to tell what was shared. Only a song stays here. */
export const IncomingShareScreen = (props: IncomingShareProps) => (
  <Share key={`${props.handle} ${props.url} ${props.text}`} {...props} />
);

function Share({ text, url, handle, isPosted }: IncomingShareProps) {
  const router = useRouter();
  const goBack = useGoBack();
  const [isReloaded] = useState(isPosted);
  const [song, setSong] = useState<ShareTarget & { to: 'song' }>();

  // What comes from a cloud takes its time. Whoever has gone on to another screen meanwhile keeps that one.
  const lead = useCallback(() => {
    if (isReloaded) return goBack();
    if (song) return;
    const pill = postingStatus.begin('Preparing share…');
    function follow(target: ShareTarget) {
      pill.dismiss();
      const hasPhotos = target.to === 'composer' && target.kind === 'photo';
      // Words that came along go on without them.
      if (handle && !hasPhotos) alert(inReadersLanguage(NO_PICTURE));
      if (target.to === 'song') return setSong(target);
      if (target.to === 'home') return goBack();
      seedComposer(target.seed);
      router.replace({ pathname: '/composer', params: { kind: target.kind } });
    }
    // A turn later: an app that the share has just started cannot navigate yet.
    const stop = askAfterPause(0, (signal) => targetOfShare({ text, url, handle }, signal), follow);
    return () => {
      stop();
      pill.dismiss();
    };
  }, [router, goBack, text, url, handle, isReloaded, song]);
  useFocusEffect(lead);

  return song ? (
    <QuickMusicShareCard media={song.media} initialCaption={song.caption} />
  ) : (
    <Loading kind="blank" />
  );
}
