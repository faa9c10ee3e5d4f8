/*
 * Checks how an upload's answer becomes a result or an error, and which parts go into the forms.
 * The platform's form sender and photo compressor are replaced, so nothing leaves the test: each
 * form sent is kept in a list, in order, and answered with a success that satisfies both kinds of
 * upload.
 */
import { expect, test, vi } from 'vitest';
import { PAGE } from './failure';
import { sendCommentPhoto, uploadAnswer, uploadImage } from './uploads';

const forms = vi.hoisted(() => [] as { name: string; fileName?: string; value?: string }[][]);
vi.mock('@/platform/network/http', () => ({
  sendForm: async (_url: string, parts: (typeof forms)[number]) => {
    forms.push(parts);
    return { ok: true, status: 200, text: async () => '{"ok":true,"url":"/uploads/1"}' };
  },
}));
// The pixel limit becomes the file's name, so the last expectation can read from the form which
// limit was asked for.
vi.mock('@/platform/zembNative', () => ({
  ZembNative: { compressPhoto: async (_uri: string, pixels = 'usual') => `${pixels}.webp` },
}));

// Columns: name, HTTP status, body, message, reported status, code. Without a code of its own, a
// row expects PAGE when the reported status is 0 and none otherwise; only the 502 row reports its
// status together with PAGE.
test.each<[string, number, string, string, number, string?]>([
  ['a refusal keeps its words', 413, '{"error":"Too large."}', 'Too large.', 413],
  ['a refusal that is a page is about the file', 401, '<html>', 'Failed.', 413],
  ['a gateway behind which no server runs just now refuses nothing', 404, 'Not found', 'Failed.', 0],
  ['a gateway whose server is away', 502, '<html>', 'Failed.', 502, PAGE],
  ['a readable one is about the account', 401, '{}', 'Failed.', 401],
  ['success without an address', 200, '{"url":""}', 'Failed.', 200],
  ['success without an answer', 200, '<html>', 'Failed.', 0],
])('%s', async (_name, status, body, message, reported, code = reported ? undefined : PAGE) => {
  const answer = uploadAnswer({ ok: status === 200, status, text: async () => body }, 'Failed.', 'url');
  await expect(answer).rejects.toMatchObject({ message, status: reported, code });
});

test('photos go up smaller, moving ones as picked, and comments with their fields in order', async () => {
  await uploadImage({ uri: 'a.jpg', mimeType: 'image/jpeg', fileName: 'a.jpg' }, 'avatar');
  // Without a purpose that field is left out, so the form holds nothing but the file.
  await uploadImage({ uri: 'b.gif', mimeType: 'image/gif', fileName: 'b.gif' });
  await sendCommentPhoto('/api/mobile/posts/1/comments', { uri: 'c.jpg', requestId: 'r' }, 'Hi', 'parent');
  expect(forms.map((parts) => parts.map((part) => part.fileName ?? `${part.name}=${part.value}`))).toEqual([
    ['purpose=avatar', 'photo.webp'],
    ['b.gif'],
    ['comment.jpg', 'body=Hi', 'requestId=r', 'parentCommentId=parent'],
  ]);
  // It is fetched for each small circle that it stands in.
  expect(forms[0][1]).toMatchObject({ uri: `${1024 ** 2}.webp` });
});
