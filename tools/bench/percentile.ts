/** The value below which this part of the values lies. */
export const quantile = (values: number[], part: number) =>
  [...values].sort((one, other) => one - other)[Math.floor(values.length * part)];

/** The time within which this part of the times lies, as the table writes it. */
export const percentile = (times: number[], part: number) => `${quantile(times, part).toFixed(1)} ms`;

/** The usual time and that of the slow ones. */
export const spread = (times: number[]) => `p50 ${percentile(times, 0.5)}, p95 ${percentile(times, 0.95)}`;
