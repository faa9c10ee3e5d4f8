/*
 * Draws a dock tab's icon as two SVG drawings of the same size, one laid over the other, so that
 * each can take its own colour. The tab picks its pair from `layers`, and `memo` skips a new
 * render while the props stay equal.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { dockArt } from '@/design/art/dockArt';
import { Drawing } from '@/platform/views/drawing';

export type DockTab = 'timeline' | 'inbox' | 'watchDesk';

/**
 * Keyed by `DockTab`: a tab added to the type does not compile until it has both drawings here.
 */
const layers: Record<DockTab, { outline: string; detail: string }> = {
  timeline: { outline: dockArt.timelineOutline, detail: dockArt.timelineDetail },
  inbox: { outline: dockArt.inboxBubble, detail: dockArt.inboxHeartLine },
  watchDesk: { outline: dockArt.watchDeskOutline, detail: dockArt.watchDeskDetail },
};

export interface DockIconProps {
  tab: DockTab;
  size: number;
  ink: string;
  detail: string;
}

/** A dock tab's frame and what stands in it, each in its own colour. */
export const DockIcon = memo(function DockIcon({ tab, size, ink, detail }: DockIconProps) {
  // Renamed because the prop `detail` is already taken: it is the colour of the inner drawing, not
  // its markup.
  const { outline, detail: inner } = layers[tab];
  return (
    <View style={{ width: size, height: size }}>
      <Drawing xml={outline} ink={ink} size={size} />
      <View style={{ position: 'absolute' }}>
        <Drawing xml={inner} ink={detail} size={size} />
      </View>
    </View>
  );
});
