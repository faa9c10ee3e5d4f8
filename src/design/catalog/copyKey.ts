const FNV_PRIME = 0x01000193;

/** A 32-bit FNV-1a hash of the text's UTF-8 bytes. */
export function textHash(text: string): number {
  let hash = 0x811c9dc5;
  const add = (byte: number) => {
    hash = Math.imul(hash ^ byte, FNV_PRIME);
  };
  for (let index = 0; index < text.length; index++) {
    const point = text.codePointAt(index)!;
    if (point < 0x80) {
      hash = Math.imul(hash ^ point, FNV_PRIME);
      continue;
    }
    if (point < 0x800) {
      add(0xc0 | (point >> 6));
    } else {
      if (point < 0x10000) {
        add(0xe0 | (point >> 12));
      } else {
        index++;
        add(0xf0 | (point >> 18));
        add(0x80 | ((point >> 12) & 0x3f));
      }
      add(0x80 | ((point >> 6) & 0x3f));
    }
    add(0x80 | (point & 0x3f));
  }
  return hash >>> 0;
}

/** The key under which a publication may replace an English text. */
export function keyFor(text: string): string {
  const slug = text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-/, '')
    .slice(0, 48)
    .replace(/-$/, '');
  return `app.t.${slug || 'text'}-${textHash(text).toString(16).padStart(8, '0')}`;
}

/** The key of the same text's Arabic. */
export const copyKeyArabic = (key: string) => `${key}.ar`;
