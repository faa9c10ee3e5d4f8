/*
 * Sets out how published pages are validated, when a page is live, which language a text comes in
 * and how answers to a form are accepted. Small valid fixtures are spread with changes, so that a
 * case shows only what differs from a valid page, block or form. `validateRemotePages` is expected
 * to give null or a message, while `resolveFormSubmission` gives an object with `ok` and either a
 * value or an error.
 */
import { describe, expect, it } from 'vitest';
import {
  isRemotePageLive,
  type RemotePage,
  resolveFormSubmission,
  twinText,
  validateRemotePages,
} from './pages';

const divider = { type: 'divider' };
const field = { key: 'name', label: 'Your name', kind: 'text' };
const form = { type: 'form', id: 'join', submitLabel: 'Send', doneMessage: 'Thank you', fields: [field] };
/**
 * The labels differ from the values, "On monday" against "monday", which lets a case below show
 * that a label is no valid answer. Called without values it makes an empty list of options.
 */
const choice = (...values: string[]) => ({
  key: 'day',
  label: 'Day',
  kind: 'choice',
  options: values.map((value) => ({ value, label: `On ${value}` })),
});
/**
 * The changes are spread last, so they replace or add properties; without them the page is valid.
 */
const page = (changes: object = {}) => ({ slug: 'about', title: 'About', blocks: [divider], ...changes });
/**
 * Puts the value behind a valid divider, so the message has to name block 2, counted from 1.
 */
const block = (value: unknown) => validateRemotePages([page({ blocks: [divider, value] })]);
const formWith = (changes: object) => block({ ...form, ...changes });

describe('pages', () => {
  // Thirty pages pass and 31 do not; as those 31 are null, the count must be checked before the
  // pages themselves. In the same way the long string is refused for its size, not for being no
  // page. The last two rows show that a form id may recur on another page but not on the same one.
  it.each<[unknown, string | null]>([
    [{}, 'ios.pages must be a list.'],
    [Array.from({ length: 30 }, (_, n) => page({ slug: `page-${n}` })), null],
    [Array.from({ length: 31 }, () => null), 'ios.pages allows at most 30 pages.'],
    [['x'.repeat(300_000)], 'ios.pages is too large.'],
    [[page({ slug: 'About' })], 'ios.pages contains a malformed slug.'],
    [[page(), page()], 'ios.pages repeats the slug about.'],
    [[page({ title: '  ' })], 'Page about has a malformed title.'],
    [[page({ title: 'x'.repeat(120) })], null],
    [[page({ titleAr: '  ' })], 'Page about has a malformed title.'],
    [[page({ showInSettings: null })], 'Page about has a malformed showInSettings.'],
    [[page({ requiresFeature: 'New' })], 'Page about has a malformed requiresFeature.'],
    [[page({ startsAt: 'soon' })], 'Page about has a malformed startsAt.'],
    [[page({ endsAt: 5 })], 'Page about has a malformed endsAt.'],
    [[page({ startsAt: '2026-02-01', endsAt: '2026-01-01' })], 'Page about ends before it starts.'],
    [[page({ blocks: [] })], 'Page about needs 1 to 60 blocks.'],
    [[page({ blocks: Array(61).fill(divider) })], 'Page about needs 1 to 60 blocks.'],
    [[page({ blocks: [form, form] })], 'Page about repeats the form id join.'],
    [[page({ blocks: [form] }), page({ slug: 'more', blocks: [form] })], null],
  ])('%#: %.80j', (pages, message) => {
    expect(validateRemotePages(pages)).toBe(message);
  });

  // Each row holds a block and the end of its message. An aspect of 4 passes and 4.01 fails, so
  // the limit itself is allowed. The type `{ toString: 1 }` cannot be converted to a string
  // without throwing, and the message has to show it as JSON.
  it.each<[unknown, string | null]>([
    [null, 'is malformed'],
    [{ type: 'video' }, 'has an unsupported type: video'],
    [{}, 'has an unsupported type: undefined'],
    [{ type: { toString: 1 } }, 'has an unsupported type: {"toString":1}'],
    [{ type: 'heading', text: 'x'.repeat(121) }, 'has malformed text'],
    [{ type: 'text', text: 'x'.repeat(4000) }, null],
    [{ type: 'image', url: 'http://a.test/a.png' }, 'needs an https image'],
    [{ type: 'image', url: 'https://a.test/a.png', altAr: '' }, 'has malformed alt text'],
    [{ type: 'image', url: 'https://a.test/a.png', aspect: 4 }, null],
    [{ type: 'image', url: 'https://a.test/a.png', aspect: 4.01 }, 'has an aspect outside 0.25 to 4'],
    [{ type: 'button', link: '/tour' }, 'has a malformed label'],
    [{ type: 'button', label: 'Go', link: '/arcade' }, null],
    [{ type: 'button', label: 'Go', link: '//a.test' }, 'needs an app path or https link'],
    [{ type: 'link_row', title: 'Go', link: '/a\\b' }, 'needs an app path or https link'],
    [{ type: 'link_row', title: 'Go', link: '/', symbol: 'Star' }, 'has a malformed symbol'],
    [{ type: 'card', titleAr: 'عنوان', text: 'Text' }, null],
    [{ type: 'card', text: 'Text', link: 'mailto:a@a.test' }, 'needs an app path or https link'],
  ])('block %j', (value, reason) => {
    // A null reason passes through `&&` unchanged, so a valid block is expected to give null.
    expect(block(value)).toBe(reason && `Page about, block 2 ${reason}.`);
  });

  // Each row replaces parts of the valid form. `options: 3` on a text field passes, because
  // options matter only to a choice, and an undefined `doneMessage` hides the one from the
  // fixture.
  it.each<[object, string | null]>([
    [{ id: 'Join' }, 'has a malformed form id'],
    [{ submitLabel: '' }, 'has a malformed submit label'],
    [{ doneMessage: undefined }, 'has a malformed done message'],
    [{ fields: [] }, 'needs 1 to 12 fields'],
    [{ fields: [{ ...field, key: '1st' }] }, 'has a field with a malformed key'],
    [{ fields: [field, field] }, 'repeats the field key name'],
    [{ fields: [{ ...field, label: 3 }] }, 'has a malformed label on name'],
    [{ fields: [{ ...field, kind: 'date' }] }, 'has an unsupported field kind on name'],
    [{ fields: [{ ...field, required: 1 }] }, 'has a malformed required flag on name'],
    [{ fields: [{ ...field, options: 3 }] }, null],
    [{ fields: [choice()] }, 'needs 1 to 20 options on day'],
    [{ fields: [choice('one', 'one')] }, 'has malformed options on day'],
    [{ fields: [{ ...choice('one'), options: [{ value: 'one' }] }] }, 'has malformed option labels on day'],
  ])('form %j', (changes, reason) => {
    expect(formWith(changes)).toBe(reason && `Page about, block 2 ${reason}.`);
  });
});

it('a page is live from its start until just before its end', () => {
  const live = page({ startsAt: '2026-01-01T00:00:00Z', endsAt: '2026-01-02T00:00:00Z' }) as RemotePage;
  const at = (time: string) => isRemotePageLive(live, Date.parse(time));
  // One second before the start, the start itself and the end itself: the two edges are tested
  // exactly.
  expect([at('2025-12-31T23:59:59Z'), at('2026-01-01T00:00:00Z'), at('2026-01-02T00:00:00Z')]).toEqual([
    false,
    true,
    false,
  ]);
});

it('readers of Arabic get the Arabic of a field when it has one', () => {
  expect(twinText({ title: 'Hi', titleAr: 'هلا' }, 'title', 'ar')).toBe('هلا');
  expect(twinText({ title: 'Hi' }, 'title', 'ar')).toBe('Hi');
  expect(twinText({ title: 'Hi', titleAr: 'هلا' }, 'title', 'en')).toBe('Hi');
});

describe('answers to a form', () => {
  // The option " sunday " is published with spaces around it, yet the answer "sunday" has to match
  // it below.
  const fields = [
    { ...field, required: true },
    { ...field, key: 'note', label: 'Note' },
    choice(' sunday ', 'monday'),
  ];
  // A date without a time means midnight UTC, so a submission at "2026-06-01" falls exactly on the
  // end and comes too late, while the default time in May is within the period.
  const pages = [page({ endsAt: '2026-06-01', blocks: [divider, { ...form, fields }] })] as RemotePage[];
  // Passing undefined for `asked` keeps the default page and form, so a case can change the time
  // alone.
  const send = (answers: unknown, asked = { page: 'about', form: 'join' }, now = '2026-05-01') =>
    resolveFormSubmission(pages, { ...asked, answers }, Date.parse(now));

  it('are kept trimmed under the keys of its fields', () => {
    // `note` is optional and blank after trimming, so it is dropped; `other` belongs to no field
    // and is dropped too, without refusing the submission.
    expect(send({ name: ' Sara ', note: '   ', day: 'sunday', other: 'x' })).toEqual({
      ok: true,
      value: { pageSlug: 'about', formId: 'join', answers: { name: 'Sara', day: 'sunday' } },
    });
  });

  // The number 5 as a name is treated as a missing answer, hence the message that the name is
  // required. An array is no record of answers and is refused before the fields are looked at.
  it.each<[string, ReturnType<typeof send>]>([
    ['That page is no longer available.', send({}, { page: 'gone', form: 'join' })],
    ['That page is no longer available.', send({}, undefined, '2026-06-01')],
    ['That form is no longer available.', send({}, { page: 'about', form: 'leave' })],
    ['Invalid answers.', send(['Sara'])],
    ['Your name is required.', send({ name: 5 })],
    ['Note is too long.', send({ name: 'Sara', note: 'x'.repeat(2001) })],
    ['Day has an invalid choice.', send({ name: 'Sara', day: 'On monday' })],
  ])('are refused: %s', (error, result) => {
    expect(result).toEqual({ ok: false, error });
  });
});
