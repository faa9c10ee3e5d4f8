/*
 * Checks the messages of validateScreenLayouts in two tables: one for whole layouts and groups,
 * one for single rows. Both start from a valid row and change one thing at a time, with null
 * standing for acceptance.
 */
import { expect, it } from 'vitest';
import { validateScreenLayouts } from './settingsLayout';

const title = { en: 'You', ar: 'أنت' };
const row = { title, go: '/settings/profile' };
/**
 * Properties in `group` come last and replace the valid section or title, so a case can spoil one
 * of them.
 */
const layout = (rows: unknown, group: object = {}) => ({
  'settings-home': { groups: [{ section: 'account', title, rows, ...group }] },
});
const HOME = 'ios.screenLayouts.settings-home';

it.each<[unknown, string | null]>([
  [[], 'ios.screenLayouts is malformed.'],
  [{}, null],
  [{ profile: {} }, 'ios.screenLayouts has an unknown screen: profile.'],
  [{ 'settings-home': { groups: [] } }, `${HOME} needs 1 to 20 groups.`],
  [layout([row], { section: 'more' }), `${HOME}.groups[0] is malformed.`],
  [layout([row], { title: { en: 'You', ar: '' } }), `${HOME}.groups[0] is malformed.`],
  [layout(Array(41).fill(row)), `${HOME}.groups[0] needs 1 to 40 rows.`],
])('layout %.120j', (value, message) => {
  expect(validateScreenLayouts(value)).toBe(message);
});

it.each<[unknown, string | null]>([
  [row, null],
  [{ do: 'clearCache' }, null],
  [{ do: 'clearCache', go: 'anywhere', icon: 'NO' }, null],
  [{ title: { en: ' ', ar: ' ' }, do: 'tour' }, null],
  ['row', ' is malformed.'],
  [{ do: 'tour' }, '.title needs English and Arabic text up to 80 characters.'],
  [
    { ...row, title: { en: 'x'.repeat(81), ar: 'x' } },
    '.title needs English and Arabic text up to 80 characters.',
  ],
  [{ ...row, icon: 'Person' }, '.icon must be a symbol name.'],
  [{ ...row, do: 'tour' }, ' needs exactly one of go or do.'],
  [{ title }, ' needs exactly one of go or do.'],
  [{ title, go: '/a.b' }, '.go must be an app path.'],
  [{ title, go: `/${'x'.repeat(199)}` }, '.go must be an app path.'],
  [{ title, do: 'signOut' }, '.do is not an action this screen knows.'],
])('row %.120j', (value, message) => {
  // The tested row stands second, behind a valid one, so the expected path ends in `rows[1]` and
  // proves that the index is reported. The `&&` keeps an expected null as null instead of putting
  // a path before it.
  expect(validateScreenLayouts(layout([row, value]))).toBe(message && `${HOME}.groups[0].rows[1]${message}`);
});
