/** What a browser cannot sense is told to it by tests, through the global object `zembSenses`. */
interface Senses {
  clipboardText?: string;
  driving?: boolean;
}

const place = globalThis as { zembSenses?: Senses };

export function senses(): Senses {
  place.zembSenses ??= {};
  return place.zembSenses;
}
