export const loungeGlyphs = [...'01ｱｲｳｴｵｶｷｸｹｺｻｼｽｾｿﾀﾁﾂﾃﾄﾅﾆﾇﾈﾉ<>{}[]/\\=+*'];

/** The glyph `behind` places above a column's head. Both rains change theirs by counting `tick` up. */
export const glyphAt = (column: number, behind: number, tick: number) =>
  loungeGlyphs[(7 * column + behind + tick) % loungeGlyphs.length];

export const upTo = (count: number) => Array.from({ length: Math.floor(count) }, (_, place) => place);
