export const BAR_COUNT = 36;
export const BAR_ROOM = 16;

/** The heights of a voice note's bars. They follow from the post's id, so each note keeps its own picture. */
export const voiceBars = (id: string): number[] =>
  Array.from({ length: BAR_COUNT }, (_, i) => {
    const code = id.charCodeAt(i % id.length) || 0;
    return BAR_ROOM * (0.25 + (((code + 7 * i) * 37) % 100) / 133);
  });

/** The bars as upright strokes one unit apart, for a pen 2 wide with round ends. */
export const voiceBarsPath = (id: string): string =>
  voiceBars(id)
    .map((height, i) => `M${i} ${((BAR_ROOM - height) / 2 + 1).toFixed(1)}v${(height - 2).toFixed(1)}`)
    .join('');
