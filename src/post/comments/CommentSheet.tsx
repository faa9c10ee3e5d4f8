/*
 * Builds the sheet of actions for a held comment. `commentOffers` decides what is listed, with
 * `serverNow()` as the time for its age limit; liking is listed in any case. Likes, hiding,
 * reports and deletion go through `runAction` to the comment's own path, while Reply and Edit just
 * give the draft a new purpose, after which the bar takes over.
 */
import { serverNow } from '@/core/time/serverNow';
import { alert, ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import { copyText } from '@/platform/sharing/copyText';
import {
  type CommentAction,
  DELETION_NOTE,
  type PostComment,
  type PostDetail,
  REPORT_REASONS,
  type ReportReason,
} from '../postDetail';
import { ActionSheet, type SheetEntry } from '../sheets/ActionSheet';
import type { PostState } from '../usePost';
import { type CommentDraft, commentPath } from './commentDraft';
import { commentOffers } from './commentOffers';

export interface CommentSheetProps {
  comment: PostComment;
  detail: PostDetail;
  state: PostState;
  draft: CommentDraft;
  close(): void;
}

export function CommentSheet({ comment, detail, state, draft, close }: CommentSheetProps) {
  const { copy } = useCopy();
  const { busy, runAction } = state;
  const path = commentPath(detail.post.id, comment);
  const offers = commentOffers(comment, detail, state.features, serverNow());
  const send = (action: CommentAction) => runAction(path, action);

  // Closes first and acts second, so that a question or the bar's field does not open under a
  // sheet that still stands.
  const entry = (label: string, act: () => unknown, disabled = false): SheetEntry => ({
    label,
    disabled,
    onPress() {
      close();
      act();
    },
  });

  // Not built with `entry`, because the sheet stays while the question is asked: a no leads back
  // to it, a yes closes it and then deletes.
  async function remove() {
    if (!(await ask({ title: 'Delete comment?', message: DELETION_NOTE, yes: 'Delete', destructive: true })))
      return;
    close();
    await runAction(path, undefined, 'DELETE');
  }

  // The sheet is closed by now. Thanks appear after a yes and an answer of `done`, not after any
  // other outcome.
  async function report(reason: ReportReason) {
    const agreed = await ask({ title: 'Report this comment?', yes: 'Send report', destructive: true });
    if (agreed && (await send({ reason })) === 'done') alert(copy('Report sent', 'تم إرسال البلاغ'));
  }

  // An offer that does not hold leaves `false` in the list, which the filter below takes out.
  // Reporting adds one entry for each reason.
  const entries = [
    entry(
      comment.likedByViewer ? 'Unlike' : 'Like',
      () => send({ action: 'like', value: !comment.likedByViewer }),
      busy,
    ),
    offers.reply && entry('Reply', () => draft.reply(comment)),
    offers.copy && entry('Copy', () => copyText(comment.body).catch(state.fail)),
    offers.edit && entry('Edit', () => draft.editComment(comment)),
    offers.remove && { label: 'Delete comment', onPress: remove, disabled: busy },
    offers.hide &&
      entry(comment.isHidden ? 'Show comment' : 'Hide comment', () =>
        send({ action: 'hide', value: !comment.isHidden }),
      ),
    ...(offers.report
      ? REPORT_REASONS.map((reason) => entry(`Report · ${reason}`, () => report(reason), busy))
      : []),
  ];
  return <ActionSheet title="Comment" entries={entries.filter((each) => each !== false)} onDismiss={close} />;
}
