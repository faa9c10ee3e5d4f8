/*
 * Builds message JSON by hand and runs it through readContent, whose input may hold any type in
 * any field. The table holds messages that must be refused whole; the last test covers what is
 * dropped or replaced in accepted ones.
 */
import { expect, test } from 'vitest';
import { readContent } from './content';

/**
 * The fields are spread last, so a row can override even the default body.
 */
const read = (kind: unknown, fields: object) =>
  readContent(JSON.stringify({ body: '', 'com.zemb.kind': kind, ...fields }));

test.each([
  ['a body that is no text', 'text', { body: { length: 1 } }],
  ['a kind that is no text', ['text'], {}],
  ['a reply to a record', 'text', { 'com.zemb.replyTo': {} }],
  ['a reaction to nothing', 'reaction', {}],
  ['data that is a list', 'location', { 'com.zemb.data': [] }],
  ['a title that is a record', 'music', { 'com.zemb.data': { title: { toString: 1 } } }],
  ['a place in words', 'location', { 'com.zemb.data': { lat: '1', lon: 2 } }],
  ['a photo without a file', 'photo', {}],
  [
    'a file that is no upload',
    'photo',
    { 'com.zemb.file': { address: '/api/keys', mime: '', key: '', digest: '' } },
  ],
  ['a sticker of another site', 'sticker', { 'com.zemb.sticker': 'https://spy.example/a.png' }],
  ['a sticker without a scheme', 'sticker', { 'com.zemb.sticker': '//spy.example/a.png' }],
  ['a sticker that is a call', 'sticker', { 'com.zemb.sticker': '/stickers/../api/mobile/a.png' }],
])('%s is refused', (_, kind, fields) => {
  // Matching the word tells a deliberate refusal from a stray TypeError.
  expect(() => read(kind, fields)).toThrow('malformed');
});

test('only the fields of its kind get through', () => {
  const extras = {
    mediaUri: 'file:///secret',
    stickerUrl: 'https://spy.example',
    'com.zemb.forwarded': 'yes',
  };
  // Field lists sit in a Map, so this kind finds no inherited property and its data is dropped;
  // 'yes' is not true, so forwarded goes too.
  expect(read('constructor', { ...extras, 'com.zemb.data': { lat: 1 } })).toEqual({
    kind: 'constructor',
    body: '',
  });
  // Null counts as absent, and title is no location field, so its type goes unchecked.
  expect(read('location', { 'com.zemb.data': { lat: 1, lon: 2, name: null, title: 3 } }).data).toEqual({
    lat: 1,
    lon: 2,
  });
  expect(
    read('sticker', { body: 'https://spy.example', 'com.zemb.sticker': '/stickers/sun.webp' }).body,
  ).toBe('Sticker');
});
