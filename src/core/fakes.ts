/*
 * Replaces the globals that the code under test reaches for: `fetch`, `localStorage`, `document`
 * and `addEventListener`. Each function returns the handles by which a test seeds state, looks at
 * calls or sets off events. A stub has to stand before the tested code uses or listens to that
 * global.
 */
import { vi } from 'vitest';

export interface Call {
  method: string;
  path: string;
  body: unknown;
}

type Answer = { status?: number; body?: unknown; text?: string } | Error | 'silence';

/** A server for unit tests: answers by "METHOD /path" and remembers the calls. */
export function fakeServer(answers: Record<string, Answer | ((call: Call) => Answer)>) {
  const calls: Call[] = [];
  vi.stubGlobal('fetch', (url: string, init: RequestInit = {}) => {
    // Drops scheme and host but keeps the query, which a recorded call shows and the lookup below
    // leaves out.
    const path = url.replace(/^https?:\/\/[^/]+/, '');
    const body = typeof init.body === 'string' ? JSON.parse(init.body) : init.body;
    const call = { method: init.method ?? 'GET', path, body };
    calls.push(call);
    // Looked up at each call, so a test may change `answers` between two calls. What is not listed
    // gets a 404.
    const found = answers[`${call.method} ${path.split('?')[0]}`] ?? { status: 404, body: {} };
    const answer = typeof found === 'function' ? found(call) : found;
    return new Promise<Response>((resolve, reject) => {
      if (answer instanceof Error) return reject(answer);
      // Has to be registered before the return for `silence`: such a call ends only when its
      // signal aborts, and rejects with the signal's reason.
      init.signal?.addEventListener('abort', () => reject((init.signal as { reason?: unknown }).reason));
      if (answer === 'silence') return;
      // `text` goes out as it is, for answers that are not JSON; without a body the text is
      // `null`.
      const text = answer.text ?? JSON.stringify(answer.body ?? null);
      resolve(new Response(text, { status: answer.status ?? 200 }));
    });
  });
  return {
    answers,
    calls,
    paths: () => calls.map((call) => `${call.method} ${call.path.split('?')[0]}`),
  };
}

/**
 * `neverSent` recognises both the type and this message, so it counts as having no connection.
 */
export const noConnection = new TypeError('Failed to fetch');

/** The browser's own small storage; `cookie` is what scripts can read. */
export function fakeBrowser(cookie = '') {
  const held = new Map<string, string>();
  const storage = {
    getItem: (key: string) => held.get(key) ?? null,
    setItem: (key: string, value: string) => void held.set(key, value),
    removeItem: (key: string) => void held.delete(key),
  };
  vi.stubGlobal('localStorage', storage);
  const listeners = new Set<() => void>();
  const page = {
    cookie,
    visibilityState: 'visible',
    addEventListener: (_visibilityChange: string, listener: () => void) => listeners.add(listener),
    removeEventListener: (_visibilityChange: string, listener: () => void) => listeners.delete(listener),
  };
  // Leaves `visibilityState` alone; a test that needs another state sets it on `page` first.
  const comeBack = () => {
    for (const listener of listeners) listener();
  };
  vi.stubGlobal('document', page);
  return { held, page, comeBack };
}

/** Gives what tells the page of an event of this type. Its latest listener hears it. */
export function listenFor(wanted: string) {
  let hear = (_event: object) => {};
  vi.stubGlobal('addEventListener', (type: string, listener: typeof hear) => {
    if (type === wanted) hear = listener;
  });
  // Looks up `hear` at each event, so a listener added after this function was returned is still
  // reached.
  return (event: object) => hear(event);
}
