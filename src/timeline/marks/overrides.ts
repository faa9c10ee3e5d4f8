import type { FeedRow } from '../feedRow';
import type { ReactionKind } from '../post';

/** A reaction that the viewer made, kept over answers that may be older than it. */
export interface ReactionOverride {
  /** The account generation in which it was made. */
  account: number;
  value?: ReactionKind;
  /** The newest read when the server had answered; absent until then. */
  settledThrough?: number;
}

export function withReaction(row: FeedRow, reaction: ReactionKind | undefined): FeedRow {
  if (row.viewerReaction === reaction) return row;
  const counted = (count: number, counts: (kind: ReactionKind | undefined) => boolean) =>
    Math.max(0, count + Number(counts(reaction)) - Number(counts(row.viewerReaction)));
  return {
    ...row,
    viewerReaction: reaction,
    reactionCount: counted(row.reactionCount, (kind) => kind !== undefined),
    flockCount: counted(row.flockCount, (kind) => kind === 'sheep'),
    reactors: row.reactors.flatMap((each) => {
      if (!each.isOwn) return each;
      return reaction ? { ...each, reaction } : [];
    }),
  };
}

/** Whether the read with this number may not know of the reaction yet. */
export const mayBeOlder = ({ settledThrough }: ReactionOverride, read: number): boolean =>
  settledThrough === undefined || read <= settledThrough;

/** A row of the read with this number, with the reaction that the read may not know of yet. */
export const overlaid = (
  row: FeedRow,
  override: ReactionOverride | undefined,
  account: number,
  read: number,
): FeedRow =>
  override?.account === account && mayBeOlder(override, read) ? withReaction(row, override.value) : row;

/** Forgets the reactions that every one of these reads knows of. */
export function pruneReactions(
  overrides: Map<string, ReactionOverride>,
  pending: ReadonlySet<number>,
  account: number,
): void {
  const oldest = Math.min(...pending);
  for (const [postId, override] of overrides) {
    const settled = override.settledThrough !== undefined && override.settledThrough < oldest;
    if (override.account !== account || settled) overrides.delete(postId);
  }
}
