/*
 * Guards the copy keys and the catalogue built from the areas. Keys are compared with fixed values
 * and with a second hash implementation, because a publication finds a text by its key and a
 * changed key would lose it. The catalogue tests walk through the entries and areas themselves, so
 * an area is covered once `./areas` exports it.
 */
import { describe, expect, it } from 'vitest';
import * as areas from './areas';
import { entriesOf } from './entries';
import { COPY_CATALOG, copyKeyArabic, isCatalogKey, keyFor } from './index';

describe('copy keys', () => {
  // The slug is cut at 48 characters and becomes "text" when no Latin letter or digit is left. The
  // hash covers the untouched text, so the space that ends "Replying to " counts there though the
  // slug drops it.
  it.each([
    ['Continue', 'app.t.continue-ab43d664'],
    ['Cancel', 'app.t.cancel-35afca3b'],
    [', ', 'app.t.text-89d000f1'],
    [' & ', 'app.t.text-a32967e1'],
    ['', 'app.t.text-811c9dc5'],
    ['Opening link…', 'app.t.opening-link-7bd5da4f'],
    ['Replying to ', 'app.t.replying-to-0a78ca6a'],
    [
      'This decision is not eligible for self-service appeal.',
      'app.t.this-decision-is-not-eligible-for-self-service-a-5f1febbb',
    ],
    [
      'After a Hokum contract the defenders may double. A doubled hand goes entirely to whoever wins it.',
      'app.t.after-a-hokum-contract-the-defenders-may-double-a439129d',
    ],
  ])('%j', (text, key) => {
    expect(keyFor(text)).toBe(key);
    // The empty text gets a well-formed key, but no entry.
    expect(isCatalogKey(key)).toBe(text !== '');
  });

  it('hash the same bytes as any other encoder of UTF-8', () => {
    const fnv = (bytes: Uint8Array) =>
      bytes.reduce((hash, byte) => Math.imul(hash ^ byte, 16777619) >>> 0, 2166136261);
    // These cover UTF-8 sequences of two bytes (é, Arabic), three (curly quotes, the joiner) and
    // four (emoji, which are surrogate pairs in a string).
    for (const text of ['é ß', 'سلام', '“quotes”', '👋🏽 hello 👨‍👩‍👧']) {
      expect(keyFor(text).slice(-8)).toBe(fnv(new TextEncoder().encode(text)).toString(16).padStart(8, '0'));
    }
  });
});

describe('the catalogue', () => {
  it('has Arabic and a view for every text', () => {
    const incomplete = COPY_CATALOG.filter(
      ({ en, ar, screens }) => !en || !ar.trim() || screens.length === 0,
    );
    expect(incomplete.map(({ en }) => en)).toEqual([]);
  });

  // Arabic is looked up by the English alone, so two translations of one text could not both be
  // shown.
  it('gives a text the same Arabic in every area', () => {
    const arabic = new Map<string, string>();
    const conflicts: string[] = [];
    for (const [area, lines] of Object.entries(areas)) {
      for (const [en, ar] of lines) {
        if (arabic.has(en) && arabic.get(en) !== ar)
          conflicts.push(`${area}: ${en} (${arabic.get(en)} / ${ar})`);
        arabic.set(en, ar);
      }
    }
    expect(conflicts).toEqual([]);
  });

  it('knows the keys that publications may override', () => {
    for (const { key } of COPY_CATALOG) {
      expect(isCatalogKey(key), key).toBe(true);
      expect(isCatalogKey(copyKeyArabic(key)), key).toBe(true);
    }
    // In turn: a wrong hash, a trailing space that changes only the hash, no hash at all, and
    // something in front of the prefix.
    for (const key of ['app.t.retry-00000000', keyFor('Retry '), 'app.t.', `x${keyFor('Retry')}`]) {
      expect(isCatalogKey(key), key).toBe(false);
    }
  });

  // The view named by both areas appears once.
  it('keeps one entry for a text of two areas, with the views of both', () => {
    const [entry, ...others] = entriesOf([[['Go', 'يلا', 'b/B']], [['Go', 'يلا', 'a/A', 'b/B']]]).values();
    expect(others).toEqual([]);
    expect(entry).toMatchObject({ en: 'Go', ar: 'يلا', screens: ['a/A', 'b/B'] });
  });
});
