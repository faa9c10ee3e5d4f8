/*
 * Shows a song's artwork under a round button that looks up a preview address on demand and hands
 * it to the app's playback. A press stops the song if it is playing, and otherwise runs one lookup
 * that ends as `ready` or `missing`. Whether it plays comes from the playback, under an id made
 * from the song's; how far the lookup has come is the button's own state. The button is keyed by
 * song, so another song begins with fresh state.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlayback } from '@/core/audio/playback';
import { Icon } from '@/design/controls/Icon';
import { Glyph } from '@/design/icons/Glyph';
import { Spinner } from '@/design/states/Spinner';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { fetchSongPreviewUrl } from './songSearch';

export { fetchSongPreviewUrl } from './songSearch';

export interface SongArtworkPreviewProps {
  /** Tells the song apart on its screen. */
  id: string;
  title: string;
  artist: string;
  artwork?: string;
  size?: number;
  borderRadius?: number;
  buttonSize?: number;
  /** The preview ends with the button. Only this very song is then played, never one that is merely like it. */
  stopOnDisappear?: boolean;
}

/** A song's artwork with a button that plays a piece of it. */
export const SongArtworkPreview = (props: SongArtworkPreviewProps) => (
  <ArtworkButton key={props.id} {...props} />
);

/**
 * Without a `buttonSize` the button takes 68% of the artwork but at least 20: a size of 32 gives
 * 22, while 24 would give 16 and is raised to 20.
 */
function ArtworkButton({
  id,
  title,
  artist,
  artwork,
  size = 32,
  borderRadius = 6,
  buttonSize = Math.max(20, Math.round(size * 0.68)),
  stopOnDisappear = false,
}: SongArtworkPreviewProps) {
  const { token } = useZuiTheme();
  const [state, setState] = useState<'ready' | 'loading' | 'missing'>('ready');
  // A ref, because `press` has to read the present value after its await, when the button may be
  // gone.
  const shown = useRef(true);
  const playbackId = `song:${id}`;
  const { playing, search, toggle, stop } = usePlayback(playbackId);

  // The cleanup also runs when a dependency changes while the button stays, so the effect has to
  // set `shown` to true again.
  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
      if (stopOnDisappear) stop(playbackId);
    };
  }, [stopOnDisappear, stop, playbackId]);

  const press = async () => {
    if (playing) return stop();
    // A second press during the lookup would start another one.
    if (state === 'loading') return;
    setState('loading');
    // Called before the lookup, so that the check it returns can be asked once the address is
    // there.
    const mayStart = search();
    const url = await fetchSongPreviewUrl(title, artist, stopOnDisappear);
    // Without `stopOnDisappear` a button that has gone still goes on from here, and its song may
    // start.
    if (!shown.current && stopOnDisappear) return;
    // After `missing` a further press looks again, since only `loading` holds it back.
    setState(url ? 'ready' : 'missing');
    if (url && mayStart()) toggle(playbackId, url);
  };

  // About half the button, at least 10: a button of 22 gets an icon of 11.
  const iconSize = Math.max(10, Math.round(buttonSize * 0.52));
  const label =
    state === 'missing'
      ? `No preview for ${title}`
      : playing
        ? `Pause preview of ${title}`
        : `Play preview of ${title}`;
  return (
    <View style={[styles.tile, { width: size, height: size, borderRadius, backgroundColor: token('bg3') }]}>
      {artwork ? (
        <Picture uri={artwork} style={styles.artwork} />
      ) : (
        <Glyph name="music" size={Math.round(size * 0.48)} color={token('fg3')} />
      )}
      <View style={styles.centre}>
        <Tap
          role="button"
          label={label}
          margin={6}
          onPress={press}
          style={[
            styles.button,
            { width: buttonSize, height: buttonSize, borderRadius: buttonSize / 2 },
            playing && styles.ring,
          ]}
        >
          {state !== 'loading' ? (
            <View style={!playing && state === 'ready' && styles.play}>
              <Icon
                name={state === 'missing' ? 'volume-mute' : playing ? 'pause' : 'play'}
                size={iconSize}
                color="#FFFFFF"
              />
            </View>
          ) : stopOnDisappear ? (
            <View style={[styles.bar, { width: iconSize }]} />
          ) : (
            <Spinner color="#FFFFFF" style={styles.spinner} />
          )}
        </Tap>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  tile: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
  artwork: { position: 'absolute', width: '100%', height: '100%' },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  button: { alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.58)' },
  ring: { borderWidth: 1.5, borderColor: '#FFFFFF' },
  play: { marginStart: 1.5 },
  bar: { height: 4, borderRadius: 2, backgroundColor: '#FFFFFF99' },
  spinner: { transform: [{ scale: 0.7 }] },
});
