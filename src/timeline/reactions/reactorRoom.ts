import type { FeedRow } from '../feedRow';

const GAP = 8;
/** The room of the chip that counts the rest. */
const CHIP_ROOM = 30;

/** How many reactors fit a strip, and how many reactions none of them stands for. */
export function reactorRoom(
  { reactors, reactionCount }: Pick<FeedRow, 'reactors' | 'reactionCount'>,
  width: number,
  size: number,
): { shown: number; overflow: number } {
  const fitting = (room: number) => Math.max(0, Math.floor((room + GAP) / (size + GAP)));
  const covered = (count: number) => reactors.slice(0, count).filter(({ reaction }) => reaction).length;
  const all = reactors.length;
  const shown =
    all <= fitting(width) && reactionCount <= covered(all) ? all : Math.min(all, fitting(width - CHIP_ROOM));
  return { shown, overflow: Math.max(0, reactionCount - covered(shown)) };
}
