/** The faces a reader can answer a post with, in the order they are offered. */
export const REACTIONS = ['smile', 'laugh', 'shock', 'sad', 'heart'] as const;

export type ReactionKind = (typeof REACTIONS)[number];

export const isReaction = (kind: unknown): kind is ReactionKind => REACTIONS.includes(kind as ReactionKind);
