import { request } from '@/core/api';
import { sendingKey } from '@/core/outgoing/key';
import { createStore } from '@/core/store';
import { sendCommentPhoto, type UploadAsset } from '@/core/uploads';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { FeedRow } from '@/timeline/feedRow';
import { postPath } from '@/timeline/post';
import type { CommentAction, PostComment, PostPatch } from '../postDetail';

/** What the bar's text is for. One at a time, so that an answer can never be saved over an edited comment. */
export type DraftPurpose =
  | { kind: 'comment'; replyTo?: PostComment }
  | { kind: 'commentEdit'; comment: PostComment }
  | { kind: 'postEdit' };

export interface Draft {
  purpose: DraftPurpose;
  text: string;
  /** A sticker or a photo, never both. They wait while something is edited. */
  sticker?: Sticker;
  photo?: UploadAsset;
  pickerOpen: boolean;
}

const NEW_COMMENT: DraftPurpose = { kind: 'comment' };
const EMPTY: Draft = { purpose: NEW_COMMENT, text: '', pickerOpen: false };

export const commentPath = (postId: string, { id }: PostComment) =>
  `${postPath(postId)}/comments/${encodeURIComponent(id)}`;

export const canSend = ({ purpose, text, sticker, photo }: Draft): boolean =>
  text.trim() !== '' || (purpose.kind === 'comment' && Boolean(sticker ?? photo));

/** A GIF's id is its address. */
const stickerFields = ({ kind, id }: Sticker) =>
  /^https?:\/\//.test(id) ? { gifUrl: id } : { sticker: { kind, id } };

function deliver(
  postId: string,
  { purpose, text, sticker, photo }: Draft,
  requestId: string,
): Promise<unknown> {
  const body = text.trim();
  if (purpose.kind === 'postEdit')
    return request(postPath(postId), { method: 'PATCH', body: { body } satisfies PostPatch });
  if (purpose.kind === 'commentEdit') {
    const edit: CommentAction = { action: 'edit', body };
    return request(commentPath(postId, purpose.comment), { method: 'POST', body: edit });
  }
  const path = `${postPath(postId)}/comments`;
  const parentCommentId = purpose.replyTo?.id;
  if (photo) return sendCommentPhoto(path, photo, body, parentCommentId);
  return request(path, {
    method: 'POST',
    body: { body, parentCommentId, requestId, ...(sticker && stickerFields(sticker)) },
  });
}

/** What is being written under one post. It lives outside the screen, so that typing draws only the bar. */
export function createCommentDraft(postId: string) {
  const store = createStore(EMPTY);
  const change = store.patch;
  /** The words of an edit are not the beginning of a comment. */
  const ownText = () => (store.get().purpose.kind === 'comment' ? store.get().text : '');
  /** A comment that failed may have arrived all the same: sent again unchanged, it goes under the same id. */
  let unconfirmed: { content: string; requestId: string } | undefined;

  return {
    store,
    type: (text: string) => change({ text }),
    reply: (replyTo: PostComment) => change({ purpose: { kind: 'comment', replyTo }, text: ownText() }),
    editComment: (comment: PostComment) =>
      change({ purpose: { kind: 'commentEdit', comment }, text: comment.body }),
    editPost: (body: string) => change({ purpose: { kind: 'postEdit' }, text: body }),
    cancel: () => change({ purpose: NEW_COMMENT, text: ownText() }),
    togglePicker: () => change({ pickerOpen: !store.get().pickerOpen }),
    attach: ({ sticker, photo }: Pick<Draft, 'sticker' | 'photo'>) =>
      change({ sticker, photo, pickerOpen: false }),

    /** After a failure everything stays as it was. */
    async send(): Promise<void> {
      const sent = store.get();
      const content = JSON.stringify([sent.purpose, sent.text.trim(), sent.sticker?.id]);
      if (unconfirmed?.content !== content) unconfirmed = { content, requestId: sendingKey() };
      await deliver(postId, sent, unconfirmed.requestId);
      unconfirmed = undefined;
      // Whoever has meanwhile begun something else keeps it.
      if (store.get().purpose === sent.purpose) change({ purpose: NEW_COMMENT, text: '' });
      if (sent.purpose.kind === 'comment')
        change({ sticker: undefined, photo: undefined, pickerOpen: false });
    },
  };
}

export type CommentDraft = ReturnType<typeof createCommentDraft>;

/** What the bar calls the post that it edits. */
export function editorLabel({ kind, photos, voice, targetType, isCheckin }: FeedRow): string {
  if (kind === 'photo' || photos.length > 0) return 'Photo';
  if (kind === 'voice_note' || voice) return 'Voice';
  if (targetType === 'track') return 'Listening';
  if (targetType === 'show' || targetType === 'movie') return 'Watching';
  return isCheckin ? 'Check-in' : 'Thought';
}
