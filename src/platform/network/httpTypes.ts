export interface HttpCall {
  method?: string;
  headers?: Record<string, string>;
  body?: string;
  signal?: AbortSignal;
  withoutCookies?: boolean;
  /** Keeps the answer out of every cache. */
  cache?: 'no-store';
  /** Lets a small call arrive though its page is closed meanwhile. */
  keepalive?: boolean;
  /** Fails rather than carry the call's headers to another address. */
  redirect?: 'error';
}

export type FormCall = Pick<HttpCall, 'headers' | 'signal'>;

export interface HttpAnswer {
  /** Whether the status is one of success, 200 to 299. */
  ok: boolean;
  status: number;
  headers: { get(name: string): string | null };
  text(): Promise<string>;
}

/** The answer of `send`, whose body may be a file. */
export interface HttpFileAnswer extends HttpAnswer {
  /** Fails where no file came: see `checkFile`. */
  blob(): Promise<Blob>;
}

/** A field of a form: a text, or the file at an address. */
export type FormPart = { name: string; value: string } | { name: string; uri: string; fileName: string };
