/*
 * Checks which face `resolveFontFamily` picks, one table row per case.
 */
import { expect, test } from 'vitest';
import { type AppFont, resolveFontFamily } from './fonts';

// The columns are the reader's font, the family, size and weight asked for, and the face expected.
// Bold at 22 gets the serif's display face and at 18 does not, since the limit is 20. 'monospace'
// comes back as it went in, because it is not one of the families that stand for the reader's
// font.
test.each<[AppFont, string | undefined, number | undefined, string | undefined, string]>([
  ['thmanyah-serif', 'SourceSansBold', 22, undefined, 'ThmanyahSerifDisplayBold'],
  ['thmanyah-serif', 'SourceSansBold', 18, undefined, 'ThmanyahSerifBold'],
  ['moshreq', 'SourceSansBold', 22, undefined, 'MoshreqBold'],
  ['thmanyah-sans', undefined, 15, '600', 'ThmanyahSansMedium'],
  ['thmanyah-sans', 'SourceSansSemibold', 15, '700', 'ThmanyahSansBold'],
  ['moshreq', 'NaskhArabic', undefined, undefined, 'MoshreqRegular'],
  ['moshreq', undefined, undefined, undefined, 'MoshreqRegular'],
  ['thmanyah-sans', 'MoshreqBold', undefined, 'normal', 'ThmanyahSansBold'],
  ['moshreq', 'monospace', 15, '700', 'monospace'],
])('%s draws %s at %s, weight %s, in %5$s', (appFont, family, size, weight, face) => {
  expect(resolveFontFamily(appFont, family, size, weight)).toBe(face);
});
