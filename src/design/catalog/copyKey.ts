/** The UTF-8 bytes of the text, folded into a 32-bit FNV-1a hash. Published overrides depend on every bit. */
function hash(text: string): number {
  let value = 0x811c9dc5;
  const add = (byte: number) => {
    value = Math.imul(value ^ byte, 0x01000193);
  };
  for (const character of text) {
    const point = character.codePointAt(0)!;
    if (point < 0x80) add(point);
    else {
      if (point < 0x800) add(0xc0 | (point >> 6));
      else {
        if (point < 0x10000) add(0xe0 | (point >> 12));
        else {
          add(0xf0 | (point >> 18));
          add(0x80 | ((point >> 12) & 0x3f));
        }
        add(0x80 | ((point >> 6) & 0x3f));
      }
      add(0x80 | (point & 0x3f));
    }
  }
  return value >>> 0;
}

/** The key under which a publication may replace an English text. */
export function keyFor(text: string): string {
  const slug = text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-/, '')
    .slice(0, 48)
    .replace(/-$/, '');
  return `app.t.${slug || 'text'}-${hash(text).toString(16).padStart(8, '0')}`;
}

/** The key of the same text's Arabic. */
export const copyKeyArabic = (key: string) => `${key}.ar`;
