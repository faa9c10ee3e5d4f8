/*
 * Pins down when a draft may go out, what request it becomes and how a chain of drafts is sent.
 * The cases build drafts with emptyDraft and override only the fields that matter to them, and
 * then judge them against one shared config or compare them with a whole request body. The chain
 * cases hand publishThread a sending function of their own, so its order and its resuming show in
 * the calls that this function receives.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  type ComposeConfig,
  type ComposerKind,
  canPublish,
  characterLimit,
  emptyDraft,
  hasContent,
  type PostDraft,
} from './postDraft';
import { type PostRequestOptions, postRequest, publishThread } from './postRequest';

/**
 * The two limits differ so that a caption of five letters fails where a thought of five would
 * pass. One switch is false and listening_to is absent: both count as off, since canPublish asks
 * for exactly true.
 */
const config: ComposeConfig = {
  features: { photo_posts: true, watching_something: true, place_checkin: true, voice_notes: false },
  limits: { text: 10, photo: 4 },
  audience: { isPrivate: true, isAdmin: false, primes: false },
};
const photos = [{ uri: 'file:/a.jpg' }];
const sticker = { id: 'fox', kind: 'pack', label: 'Fox', locked: false };
const show = { targetType: 'show', targetId: '7', title: 'Dunes' } as const;
const clip = { url: '/v.mp4', durationMs: 900, width: 4, height: 3 };
/**
 * The still travels as imageUrl and not within the video, so the request for this is expected to
 * hold clip again.
 */
const video = { ...clip, stillUrl: '/still.webp' };

it('gives each draft a key of its own', () => {
  const { key } = emptyDraft('thought');
  expect(key).toMatch(/^android-[a-z0-9]+-[a-z0-9]{1,8}$/);
  // The key goes out as idempotencyKey, by which the server publishes a part once; two drafts with
  // one key could pass for the same post.
  expect(emptyDraft('thought').key).not.toBe(key);
});

it('counts blanks as content, but no settings', () => {
  // Nothing is trimmed here, unlike in canPublish: a lone blank counts as something to lose,
  // though it cannot be published.
  expect(hasContent(emptyDraft('thought', { body: ' ' }))).toBe(true);
  expect(hasContent(emptyDraft('thought', { poll: ['a'], tags: ['u'], followUps: ['b'] }))).toBe(false);
});

describe('canPublish', () => {
  // The limit counts the text as typed, before postRequest trims it: ten letters and a blank make
  // 11, over the 10 allowed. A blank poll option holds back a thought but not a quote, because
  // only thoughts and photo posts take a poll.
  it.each<[string, ComposerKind, Partial<PostDraft>, boolean]>([
    ['blanks', 'thought', { body: '  ' }, false],
    ['a sticker alone', 'thought', { sticker }, true],
    ['a text at the limit', 'thought', { body: 'x'.repeat(10) }, true],
    ['a blank beyond the limit', 'thought', { body: `${'x'.repeat(10)} ` }, false],
    ['a caption alone', 'photo', { body: 'hi' }, false],
    ['a photo', 'photo', { photos, body: 'four' }, true],
    ['a caption beyond its own limit', 'photo', { photos, body: 'five!' }, false],
    ['no title', 'watching', { body: 'hi' }, false],
    ['a title', 'watching', { selected: show }, true],
    ['a switch that is missing', 'listening', { selected: show }, false],
    ['a switch that is off', 'voice', { voice: { uri: 'v', durationMs: 900 } }, false],
    ['a blank place', 'checkin', { place: ' ', photos }, false],
    ['a place', 'checkin', { place: 'Home' }, true],
    ['nobody who said it', 'quote', { body: 'Hm', character: ' ' }, false],
    ['somebody who said it', 'quote', { body: 'Hm', character: 'Pip' }, true],
    ['a sticker for its words', 'quote', { sticker, character: 'Pip' }, false],
    ['a blank poll option', 'thought', { body: '?', poll: ['a', ' '] }, false],
    ['a blank poll option', 'quote', { body: 'Hm', character: 'Pip', poll: ['a', ' '] }, true],
    ['everyone, from a private account', 'thought', { body: 'hi', audience: 'everyone' }, false],
  ])('%s in a %s', (_, kind, fields, expected) => {
    expect(canPublish(emptyDraft(kind, fields), config, false)).toBe(expected);
  });

  it('lets continuations and admins of a private account reach everyone', () => {
    // The same audience that the last row above refuses, so only the continuation or the admin
    // flag can make the difference.
    const draft = emptyDraft('thought', { body: 'hi', audience: 'everyone' });
    expect(canPublish(draft, config, true)).toBe(true);
    expect(canPublish(draft, { ...config, audience: { ...config.audience, isAdmin: true } }, false)).toBe(
      true,
    );
  });

  it('has a limit before the server has told one', () => {
    expect(characterLimit('photo', null)).toBe(1000);
  });
});

describe('postRequest', () => {
  // Goes through JSON and back because that is how the body is written out, which drops the
  // undefined fields. The fixed key keeps the expected bodies constant.
  const sent = (kind: ComposerKind, fields: Partial<PostDraft>, options?: PostRequestOptions) =>
    JSON.parse(JSON.stringify(postRequest(emptyDraft(kind, { key: 'k', ...fields }), options)));
  const common = { idempotencyKey: 'k', audience: 'friends', taggedUserIds: [] };
  const plain = { ...common, body: '', spoiler: false, commentsDisabled: false, kind: 'post' };
  // Both are set, yet a thought may only close its comments and a photo post may only be a
  // spoiler, so each of those rows expects one of them.
  const flags = { spoiler: true, commentsDisabled: true };
  const book = { title: 'Wells' };

  // Several rows carry leftovers that must not be sent: a thought's selected show, a book's
  // season, recipients without a locked audience. Season 0 is falsy and falls away like null,
  // which leaves the whole show. A check-in becomes a photo by its uploaded urls, not by the
  // photos in the draft; with one url, extraImageUrls is still there, but empty.
  it.each<[string, ComposerKind, Partial<PostDraft>, PostRequestOptions, object]>([
    [
      'a locked thought, without what other kinds left on it',
      'thought',
      { body: ' hi ', audience: 'lock', recipients: ['u'], feeling: 'sad', selected: show, ...flags },
      { continuesPostId: 'p' },
      {
        body: 'hi',
        audience: 'lock',
        recipientIds: ['u'],
        feeling: 'sad',
        commentsDisabled: true,
        continuesPostId: 'p',
      },
    ],
    ['a poll', 'thought', { poll: [' a ', 'b'] }, { pollable: true }, { pollOptions: ['a', 'b'] }],
    ['no poll unless allowed', 'thought', { poll: ['a', 'b'], recipients: ['u'] }, {}, {}],
    [
      'photos',
      'photo',
      flags,
      { urls: ['/1', '/2'] },
      { kind: 'photo', spoiler: true, imageUrl: '/1', extraImageUrls: ['/2'] },
    ],
    ['a video', 'photo', {}, { video }, { kind: 'video', imageUrl: '/still.webp', video: clip }],
    [
      'a sticker in place of a video',
      'photo',
      { sticker },
      { video },
      { kind: 'sticker', sticker: { kind: 'pack', id: 'fox' } },
    ],
    [
      'a voice note',
      'voice',
      {},
      { voiceNote: { url: '/v', durationMs: 900 } },
      { kind: 'voice_note', voiceNote: { url: '/v', durationMs: 900 } },
    ],
    [
      'a song',
      'listening',
      { selected: { targetType: 'track', trackId: 't', title: 'Rain', artist: '', posterPath: 'http://a' } },
      {},
      { targetType: 'track', trackId: 't', track: { title: 'Rain', artworkUrl: 'http://a' } },
    ],
    ['a whole show', 'watching', { selected: show, season: 0 }, {}, { targetType: 'show', targetId: '7' }],
    [
      'a season',
      'watching',
      { selected: show, season: 2 },
      {},
      { targetType: 'show', targetId: '7', seasonNumber: 2 },
    ],
    [
      'a book',
      'watching',
      { selected: { targetType: 'book', title: 'Wells', bookId: 'b', book }, season: 2 },
      {},
      { targetType: 'book', bookId: 'b', bookStatus: 'reading', book },
    ],
    [
      'a check-in whose photos are still to come',
      'checkin',
      { place: ' Gym ', preset: 'gym', photos },
      {},
      { checkin: { place: 'Gym', presetKey: 'gym' } },
    ],
    [
      'a check-in with a photo',
      'checkin',
      { place: 'Pier', coordinates: { lat: 1, lng: 2 } },
      { urls: ['/1'] },
      { kind: 'photo', imageUrl: '/1', extraImageUrls: [], checkin: { place: 'Pier', lat: 1, lng: 2 } },
    ],
    [
      'a quote',
      'quote',
      { character: ' Pip ', quoteTitle: show, sticker },
      {},
      { kind: 'character_quote', characterName: 'Pip', targetType: 'show', targetId: '7' },
    ],
  ])('sends %s', (_, kind, fields, options, expected) => {
    // A row lists only what differs from a plain post, and its fields win over those in plain.
    expect(sent(kind, fields, options)).toEqual({
      path: '/api/mobile/posts',
      body: { ...plain, ...expected },
    });
  });

  it('sends connected thoughts as texts alone', () => {
    const options = { followUps: ['two'], continuesPostId: 'p', pollable: true };
    // Compared with common and not with plain, since a thread has no body, kind or spoiler of its
    // own. The poll, the sticker and continuesPostId are dropped although they were given.
    expect(sent('thought', { body: 'one ', poll: ['a', 'b'], sticker }, options)).toEqual({
      path: '/api/mobile/posts/thread',
      body: { ...common, entries: ['one', 'two'], commentsDisabled: false },
    });
  });
});

describe('publishThread', () => {
  // Made anew for each test, because record writes the postId into the parts themselves.
  const chain = () => ['a', 'b', 'c'].map((key) => emptyDraft('thought', { key }));
  const record = (part: PostDraft, postId: string) => Object.assign(part, { postId });

  it('goes on after a failure without publishing a part twice', async () => {
    const parts = chain();
    const calls: string[] = [];
    const publish = async ({ key }: PostDraft, root?: string) => {
      calls.push(`${key}>${root}`);
      // The second call is the first try of b. It is noted before it throws, so b stands twice in
      // the list.
      if (calls.length === 2) throw new Error('Offline');
      return key.toUpperCase();
    };
    await expect(publishThread(parts, undefined, publish, record)).rejects.toThrow('Offline');
    // Now a has its postId and is passed over, but that id still becomes the root: b and c
    // continue A.
    await publishThread(parts, undefined, publish, record);
    expect(calls).toEqual(['a>undefined', 'b>A', 'b>A', 'c>A']);
  });

  it('continues an existing post with every part', async () => {
    const publish = vi.fn(async (_: PostDraft, _root?: string) => 'new');
    await publishThread(chain(), 'old', publish, record);
    // A root given from outside is never replaced by the id of the first part.
    expect(publish.mock.calls.map(([, root]) => root)).toEqual(['old', 'old', 'old']);
  });

  it('stops when the first answer named no post', async () => {
    // The empty answer becomes the root, and the check before the second part finds it falsy and
    // throws.
    await expect(publishThread(chain(), undefined, async () => '', record)).rejects.toThrow(
      'The first post of the thread is missing.',
    );
  });
});
