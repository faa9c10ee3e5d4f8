/** By a block's colour index. */
export const BLOCK_COLORS = ['#E5484D', '#3B82F6', '#2F9E6B', '#E9A100', '#8A5CFF', '#22A6B3'] as const;
