/** What a browser cannot sense, tests report by a custom event of the same name on the window. */
export function hearTests<Detail>(name: string, listener: (event: Detail) => void): () => void {
  const hear = (told: Event) => listener((told as CustomEvent<Detail>).detail);
  globalThis.addEventListener?.(name, hear);
  return () => globalThis.removeEventListener?.(name, hear);
}
