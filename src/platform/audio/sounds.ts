import { type AudioPlayer, type AudioSource, createAudioPlayer } from 'expo-audio';
import { isActive, onActiveChange } from '../system/appState';
import { onUnplugged } from './unplugged';

export type SoundFile = AudioSource;

interface Sound {
  /** Lets go of the sound until it is played again. */
  rest(): void;
}

/** Android lets an app have 40 sounds ready, voice notes among them, and keeps the next one silent. */
const MOST_READY = 12;
/** Those that were played last, the latest at the end. */
const ready = new Set<Sound>();

// Else the buttons of the headphones would play the last of them, and not the music of before.
onActiveChange((active) => {
  if (active) return;
  for (const sound of ready) sound.rest();
  ready.clear();
});

function stayReady(sound: Sound) {
  ready.delete(sound);
  ready.add(sound);
  const [oldest] = ready;
  if (ready.size <= MOST_READY) return;
  ready.delete(oldest);
  oldest.rest();
}

/** A player that was told to play goes on to do so whenever it is set back, unless the phone has paused it since. */
const STILL_PLAYS_MS = 1000;

/** A short sound that starts from its beginning whenever it is called. */
export function loadSound(file: SoundFile, volume = 1): () => void {
  let player: AudioPlayer | undefined;
  let told = 0;
  const sound: Sound = {
    rest() {
      player?.remove();
      player?.release();
      player = undefined;
      told = 0;
    },
  };
  return () => {
    // A message may come for a chat that was left open.
    if (!isActive()) return;
    player ??= createAudioPlayer(file);
    player.volume = volume;
    player.seekTo(0).catch(() => {});
    stayReady(sound);
    // The script waits for the thread that draws until it is told, which a game cannot afford for every point.
    if (Math.abs(Date.now() - told) < STILL_PLAYS_MS) return;
    told = Date.now();
    player.play();
  };
}

/** Music that goes round and round, each time from its beginning. It ends with the headphones that it was heard in. */
export function loadLoop(file: SoundFile, volume: number) {
  let player: AudioPlayer | undefined;
  let endListening = () => {};
  function stop() {
    endListening();
    player?.remove();
    player?.release();
    player = undefined;
  }
  return {
    async start(): Promise<void> {
      player = createAudioPlayer(file);
      player.loop = true;
      player.volume = volume;
      player.play();
      endListening = onUnplugged(stop);
    },
    stop,
  };
}
