/** The parts that are there, as one line: what is missing, empty or 0 is left out. */
export const dotted = (...parts: (string | number | false | null | undefined)[]): string =>
  parts.filter(Boolean).join(' · ');
