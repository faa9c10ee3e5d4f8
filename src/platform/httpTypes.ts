export interface HttpCall {
  method?: string;
  headers?: Record<string, string>;
  body?: string;
  signal?: AbortSignal;
  withoutCookies?: boolean;
}

export interface HttpAnswer {
  status: number;
  headers: { get(name: string): string | null };
  text(): Promise<string>;
}

/** A field of a form: a text, or the file at an address. */
export type FormPart = { name: string; value: string } | { name: string; uri: string; fileName: string };
