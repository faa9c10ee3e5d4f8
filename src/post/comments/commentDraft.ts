import { request } from '@/core/api';
import { TRY_HEADER } from '@/core/outgoing/key';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { createWriting, type WritingRules } from '@/core/outgoing/writing';
import { createStore } from '@/core/store';
import { type SentComment, sendCommentPhoto, type UploadAsset } from '@/core/uploads';
import type { Sticker } from '@/media/stickers/stickerTypes';
import type { FeedRow } from '@/timeline/feedRow';
import { postPath } from '@/timeline/post';
import type { CommentAction, PostComment, PostDetail, PostPatch, WrittenComment } from '../postDetail';
import { sendChange } from '../sendChange';

/** What the bar's text is for. One at a time, so that an answer can never be saved over an edited comment. */
export type DraftPurpose =
  | { kind: 'comment'; replyTo?: PostComment }
  | { kind: 'commentEdit'; comment: PostComment }
  | { kind: 'postEdit'; body: string };

export interface Draft {
  purpose: DraftPurpose;
  text: string;
  /** The words of a new comment, while something is edited. */
  aside: string;
  /** A sticker or a photo, never both. They wait while something is edited. */
  sticker?: Sticker;
  photo?: UploadAsset;
  pickerOpen: boolean;
}

const NEW_COMMENT: DraftPurpose = { kind: 'comment' };
const EMPTY: Draft = { purpose: NEW_COMMENT, text: '', aside: '', pickerOpen: false };

export const commentPath = (postId: string, { id }: PostComment) =>
  `${postPath(postId)}/comments/${encodeURIComponent(id)}`;

export const canSend = ({ purpose, text, sticker, photo }: Draft): boolean =>
  text.trim() !== '' || (purpose.kind === 'comment' && Boolean(sticker ?? photo));

/** A GIF's id is its address. */
const stickerFields = ({ kind, id }: Sticker): Pick<WrittenComment, 'gifUrl' | 'sticker'> =>
  /^https?:\/\//.test(id) ? { gifUrl: id } : { sticker: { kind, id } };

/** Comments that the server does not have yet wait here for their writer. */
const comments = createOutgoing<Draft, SentComment>('comments', {
  send({ key, path, body, file, attempt = '' }, signal) {
    const headers = { [TRY_HEADER]: attempt };
    if (file) {
      const photo = { ...file, requestId: key };
      return sendCommentPhoto(path, photo, String(body.body), body.parentCommentId as string, headers);
    }
    const call = { method: 'POST', body: { ...body, requestId: key }, headers, signal } as const;
    return request(path, { ...call, keepalive: true, again: 'late' });
  },
});

const isNew = ({ purpose }: Draft) => purpose.kind === 'comment';
const ownWords = (draft: Draft) => (isNew(draft) ? draft.text : draft.aside);
const hasAddressee = ({ purpose }: Draft) => purpose.kind === 'comment' && purpose.replyTo !== undefined;
const isEmpty = (draft: Draft) => ownWords(draft).trim() === '' && !draft.sticker && !draft.photo;

/** An edit in which nothing was changed yet. */
const isUntouched = ({ purpose, text }: Draft) =>
  (purpose.kind === 'postEdit' && text === purpose.body) ||
  (purpose.kind === 'commentEdit' && text === purpose.comment.body);

/** An edit that has only begun gives way to the same one as it was left. */
const isAgain = (draft: Draft, returning: Draft) =>
  draft.purpose.kind === 'postEdit' && returning.purpose.kind === 'postEdit' && isUntouched(draft);

/** Whether an edit is made already: its answer was lost, or the page had ended before that. */
export function isMade({ purpose, text }: Draft, { post, comments }: PostDetail): boolean {
  if (purpose.kind === 'comment') return false;
  const [before, now] =
    purpose.kind === 'postEdit'
      ? [purpose.body, post.body]
      : [purpose.comment.body, comments.find(({ id }) => id === purpose.comment.id)?.body];
  return now !== before && now === text.trim();
}

const RULES: WritingRules<Draft> = {
  empty: EMPTY,
  isEmpty,
  isTaken: (draft, returning) =>
    !isAgain(draft, returning) && (!isNew(draft) || hasAddressee(draft) || !isEmpty(draft)),
  unfinished(draft) {
    const file = draft.photo;
    if (!isNew(draft) && !isUntouched(draft)) return { draft, file };
    const own = {
      ...draft,
      purpose: isNew(draft) ? draft.purpose : NEW_COMMENT,
      text: ownWords(draft),
      aside: '',
    };
    return isEmpty(own) ? undefined : { draft: own, file };
  },
};

/** What `userId` is writing under one post. It lives outside the screen, so that typing draws only the bar. */
export function createCommentDraft(postId: string, userId: string) {
  const { store, useIsSending, change, send, open } = createWriting(comments, userId, postId, RULES);
  const sentId = createStore<string | undefined>(undefined);
  const patch = (more: Partial<Draft>) => change({ ...store.get(), ...more });
  const begun = createStore(0);
  const begin = () => begun.set((count) => count + 1);
  function edit(purpose: DraftPurpose, text: string) {
    patch({ purpose, text, aside: ownWords(store.get()) });
    begin();
  }
  const write = (purpose: DraftPurpose) => patch({ purpose, text: ownWords(store.get()), aside: '' });

  /** Words typed while an edit is being saved belong to the next one. */
  async function save(
    { purpose, text }: Draft,
    path: string,
    method: string,
    body: CommentAction | PostPatch,
  ) {
    await sendChange(path, body, method);
    const now = store.get();
    if (now.purpose === purpose && now.text === text) write(NEW_COMMENT);
  }

  return {
    store,
    useIsSending,
    /** The comment that was last sent from here. */
    sentId,
    /** Counts the answers and edits that were chosen. What comes back by itself takes the keyboard from no other field. */
    begun,
    open,
    type: (text: string) => patch({ text }),
    reply(replyTo: PostComment) {
      write({ kind: 'comment', replyTo });
      begin();
    },
    editComment: (comment: PostComment) => edit({ kind: 'commentEdit', comment }, comment.body),
    /** An edit that was left is there again, as far as it had come. */
    editPost(body: string) {
      if (store.get().purpose.kind !== 'postEdit') edit({ kind: 'postEdit', body }, body);
    },
    cancel: () => write(NEW_COMMENT),
    togglePicker: () => patch({ pickerOpen: !store.get().pickerOpen }),
    attach: ({ sticker, photo }: Pick<Draft, 'sticker' | 'photo'>) =>
      patch({ sticker, photo, pickerOpen: false }),

    /** After a failure everything stays as it was. */
    async send(): Promise<void> {
      const draft = store.get();
      const { purpose, sticker, photo } = draft;
      const body = draft.text.trim();
      if (purpose.kind === 'postEdit') return save(draft, postPath(postId), 'PATCH', { body });
      if (purpose.kind === 'commentEdit')
        return save(draft, commentPath(postId, purpose.comment), 'POST', { action: 'edit', body });
      const answer = await send({
        path: `${postPath(postId)}/comments`,
        body: {
          body,
          parentCommentId: purpose.replyTo?.id,
          ...(sticker && stickerFields(sticker)),
        } satisfies Omit<WrittenComment, 'requestId'>,
        file: photo,
      });
      sentId.set(answer?.commentId);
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
