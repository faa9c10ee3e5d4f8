import { shownName } from '@/core/shownName';
import type { PostComment } from '../postDetail';

export interface CommentThreadEntry {
  comment: PostComment;
  indent: 0 | 1 | 2;
  /** Only where the place in the list does not tell whom it answers. */
  replyToName?: string;
}

/** The comments in the order of their reply tree. */
export function threadOrder(comments: readonly PostComment[]): CommentThreadEntry[] {
  const byId = new Map(comments.map((comment) => [comment.id, comment]));
  const answers = new Map<PostComment | undefined, PostComment[]>();
  for (const comment of comments) {
    const parent = byId.get(comment.replyToCommentId ?? '') ?? byId.get(comment.parentCommentId ?? '');
    const siblings = answers.get(parent);
    if (siblings) siblings.push(comment);
    else answers.set(parent, [comment]);
  }

  const entries: CommentThreadEntry[] = [];
  function visit(comment: PostComment, depth: number, parent?: PostComment) {
    const isNamed = parent && (depth >= 2 || entries.at(-1)?.comment !== parent);
    const indent = Math.min(depth, 2) as CommentThreadEntry['indent'];
    entries.push({ comment, indent, replyToName: isNamed ? shownName(parent) : undefined });

    const own = answers.get(comment) ?? [];
    // From here on indents tell nothing apart, so single answers stay next to what they answer.
    const ordered =
      depth === 0
        ? own
        : [...own.filter((each) => !answers.has(each)), ...own.filter((each) => answers.has(each)).reverse()];
    for (const answer of ordered) visit(answer, depth + 1, comment);
  }
  for (const root of answers.get(undefined) ?? []) visit(root, 0);
  return entries;
}
