import { useEffect } from 'react';
import { usePlayer } from '@/core/audio/playback';
import { fetchSongPreviewUrl } from '@/media/songSearch';
import type { BoofAudio } from '../boof';

/** Plays a piece of a Poof's song on the shared player for as long as `active` holds. */
export function usePoofSongPreview(audio: BoofAudio | null, playbackId: string, active: boolean): void {
  const { search, toggle, stop } = usePlayer();
  const title = active && audio && !audio.soundId ? audio.title : '';
  const artist = audio?.artist ?? '';
  useEffect(() => {
    if (!title) return;
    let wanted = true;
    const mayStart = search();
    fetchSongPreviewUrl(title, artist, true).then(
      (url) => wanted && url && mayStart() && toggle(playbackId, url),
    );
    return () => {
      wanted = false;
      stop(playbackId);
    };
  }, [title, artist, playbackId, search, toggle, stop]);
}
