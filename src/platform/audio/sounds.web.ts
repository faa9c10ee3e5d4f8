// Mixed by the page: an iPhone plays elements at full volume only, each of them after a touch of its own, and ends the
// music of other apps for them.

export type SoundFile = string;

/** What comes later than this belongs to something that has passed. */
const LATE_MS = 1000;
/** A mixer that runs on keeps the headphones busy. */
const REST_MS = 5000;

let mixer: AudioContext | undefined;
const playing = new Set<AudioBufferSourceNode>();
let rest: ReturnType<typeof setTimeout> | undefined;

function restSoon(): void {
  clearTimeout(rest);
  rest = setTimeout(() => playing.size === 0 && mixer?.suspend(), REST_MS);
}

function openMixer(): AudioContext {
  const opened = new AudioContext();
  // What comes without a touch is silent until there is one.
  addEventListener('click', () => opened.resume().then(restSoon), { once: true, capture: true });
  return opened;
}

const read = async (file: SoundFile, context: AudioContext): Promise<AudioBuffer> =>
  context.decodeAudioData(await (await fetch(file)).arrayBuffer());

/** Gives the function that starts the sound from its beginning, if it is still wanted once it can be heard. */
function prepare(file: SoundFile, volume: number, loop: boolean) {
  let sound: AudioBuffer | undefined;
  return async (isWanted: () => boolean): Promise<AudioBufferSourceNode | undefined> => {
    mixer ??= openMixer();
    // An iPhone allows it only within the touch that asks for it.
    void mixer.resume();
    sound ??= await read(file, mixer);
    // On a slow line it has gone to rest meanwhile.
    await mixer.resume();
    if (!isWanted()) return undefined;
    const source = new AudioBufferSourceNode(mixer, { buffer: sound, loop });
    source.connect(new GainNode(mixer, { gain: volume })).connect(mixer.destination);
    source.onended = () => {
      playing.delete(source);
      restSoon();
    };
    playing.add(source);
    source.start();
    return source;
  };
}

export function loadSound(file: SoundFile, volume = 1): () => void {
  const start = prepare(file, volume, false);
  let last: AudioBufferSourceNode | undefined;
  return () => {
    // Before the first touch the browser refuses and complains in the console.
    if (navigator.userActivation?.hasBeenActive === false) return;
    const asked = Date.now();
    start(() => Date.now() - asked < LATE_MS).then(
      (source) => {
        last?.stop();
        last = source;
      },
      () => {},
    );
  };
}

export function loadLoop(file: SoundFile, volume: number) {
  const start = prepare(file, volume, true);
  let turn = 0;
  let music: AudioBufferSourceNode | undefined;
  return {
    async start(): Promise<void> {
      turn += 1;
      const own = turn;
      music = (await start(() => own === turn)) ?? music;
    },
    stop(): void {
      turn += 1;
      music?.stop();
      music = undefined;
    },
  };
}
