/** The browser keeps the readable mark beside the session cookie that no script can read. */
export function sessionFingerprint(_origin: string): string | null {
  return globalThis.document?.cookie.match(/(?:^|;\s*)zemb_mark=([^;]+)/)?.[1] ?? null;
}
