/** The failure with which an aborted call ends: the signal's own reason where the platform keeps one. */
export function abortOf(signal: AbortSignal): unknown {
  const { reason } = signal as { reason?: unknown };
  if (reason !== undefined) return reason;
  const error = new Error('The operation was aborted.');
  error.name = 'AbortError';
  return error;
}
