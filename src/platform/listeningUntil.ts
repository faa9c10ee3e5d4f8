type Listen = (type: string, listener: unknown, options?: { signal: AbortSignal }) => void;

/** For a library that listens to the window and never stops: what it adds while `make` runs ends with the signal. */
export function listeningUntil<T>(signal: AbortSignal, make: () => T): T {
  const scope = globalThis as { addEventListener?: Listen };
  const add = scope.addEventListener;
  if (!add) return make();
  scope.addEventListener = (type, listener) => add.call(scope, type, listener, { signal });
  try {
    return make();
  } finally {
    scope.addEventListener = add;
  }
}
