/*
 * Sends a microphone stream through the voice bands, a compressor, two gains and a limiter, and
 * hands out the stream at the end of that chain. If there is no AudioContext, or setting up fails,
 * the caller gets its own stream back, with a cleanup that does nothing. Stopping the microphone
 * itself stays with the caller in both cases.
 */
import { VOICE_STUDIO_BANDS } from './voiceBands';

/** A browser that finds no loudspeaker may never start the filters. */
const START_LIMIT = 3000;

/**
 * Turns decibels into a factor: 6 gives about 2, and 0 gives 1.
 */
const decibels = (value: number) => 10 ** (value / 20);

/** Runs a live microphone stream through the voice filters; the cleanup ends the filtered stream. */
export async function createFilteredVoiceStream(
  stream: MediaStream,
): Promise<{ stream: MediaStream; cleanup: () => void }> {
  const untouched = { stream, cleanup: () => {} };
  if (typeof AudioContext === 'undefined') return untouched;
  let context: AudioContext | undefined;
  try {
    context = new AudioContext();
    const live = context;
    if (live.state === 'suspended') {
      // When this rejects first, the catch below closes the context and the voice is recorded
      // unfiltered.
      const late = new Promise((_, reject) => setTimeout(reject, START_LIMIT));
      await Promise.race([live.resume(), late]);
    }

    const compressor = (settings: Record<'threshold' | 'knee' | 'ratio' | 'attack' | 'release', number>) =>
      new DynamicsCompressorNode(live, settings);
    const output = live.createMediaStreamDestination();
    const chain: AudioNode[] = [
      live.createMediaStreamSource(stream),
      ...VOICE_STUDIO_BANDS.map(({ type, frequency, gain, Q }) => {
        // Web Audio ignores Q for a shelf.
        const shape = type === 'highshelf' ? {} : { Q };
        return new BiquadFilterNode(live, { type, frequency, gain, ...shape });
      }),
      compressor({ threshold: -24, knee: 6, ratio: 4, attack: 0.005, release: 0.15 }),
      new GainNode(live, { gain: decibels(6) }),
      new GainNode(live, { gain: decibels(2) }),
      compressor({ threshold: -0.2, knee: 0, ratio: 20, attack: 0.002, release: 0.06 }),
      output,
    ];
    // connect returns the node it was given, which becomes the start of the next link.
    chain.reduce((from, to) => from.connect(to));

    let ended = false;
    return {
      stream: output.stream,
      cleanup() {
        // Closing a context twice would be refused, so a second call does nothing.
        if (ended) return;
        ended = true;
        for (const node of chain) node.disconnect();
        for (const track of output.stream.getTracks()) track.stop();
        live.close().catch(() => {});
      },
    };
  } catch {
    context?.close().catch(() => {});
    return untouched;
  }
}
