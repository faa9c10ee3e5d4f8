/** A phone has no live audio graph: the microphone's stream is used as it is. */
export async function createFilteredVoiceStream<S>(stream: S): Promise<{ stream: S; cleanup: () => void }> {
  return { stream, cleanup: () => {} };
}
