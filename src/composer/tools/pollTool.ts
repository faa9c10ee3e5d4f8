import type { PartProps } from '../screen/partProps';

/** A photo post has it in the strip, a thought in the menu. */
export function pollTool({ part, edit }: PartProps) {
  const selected = part.poll.length > 0;
  return {
    label: selected ? 'Remove poll' : 'Add a poll',
    icon: 'stats-chart-outline',
    selected,
    onPress: () => edit({ poll: selected ? [] : ['', ''] }),
  } as const;
}
