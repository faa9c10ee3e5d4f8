/** The time within which this part of the times lies, as the table writes it. */
export const percentile = (times: number[], part: number) => {
  const time = times.toSorted((one, other) => one - other)[Math.floor(times.length * part)];
  return `${time.toFixed(1)} ms`;
};
