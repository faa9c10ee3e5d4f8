/*
 * Chooses a card by the row's shape and sets it on the rail, with a divider and, for a chain, a
 * link to the thread. Sleep, photo and moment have cards of their own; the remaining shapes share
 * a line with the avatar beside a thought or a system event. For a thought, ThoughtCard reports
 * its meeting point through setMeet, and the new value moves the avatar, pointer, pill and row
 * padding together.
 */
import { memo, useState } from 'react';
import { StyleSheet } from 'react-native';
import { railShown, useDesignRevision } from '@/design/publication/store';
import { useZuiTheme, type ZuiTheme } from '@/design/theme';
import { Box } from '@/platform/views/box';
import { AuthorNode } from '../atoms/AuthorNode';
import type { FeedRow, RowActions } from '../feedRow';
import { AVATAR_INSET, CARD_START, FIRST_LINE_CENTRE, G, measured, RAIL_X } from '../geometry';
import { SleepCard } from '../sleep/SleepCard';
import { SocialBubble } from '../social/SocialBubble';
import { ActivityCard } from './ActivityCard';
import { PhotoCard } from './PhotoCard';
import { PHOTO_EVENTS, SystemEvent } from './SystemEvent';
import { ThoughtCard } from './ThoughtCard';
import { ShowThreadLink } from './ThreadParts';

/**
 * The rail is centred on RAIL_X by taking off half its width. When it is not shown it turns
 * transparent but stays in the tree. Neither it nor the divider takes touches, so presses reach
 * what lies beneath them.
 */
const look = measured((theme: ZuiTheme) =>
  StyleSheet.create({
    row: { paddingLeft: G.gutter, paddingRight: G.trailing, paddingVertical: G.rowPad },
    divider: {
      position: 'absolute',
      left: G.dividerInset,
      right: 0,
      bottom: 0,
      height: G.dividerHeight,
      backgroundColor: theme.token('border2'),
      pointerEvents: 'none',
    },
    rail: {
      position: 'absolute',
      left: RAIL_X - G.railWidth / 2,
      // Laps over the row above, or a seam would show between two rows.
      top: -1,
      bottom: 0,
      width: G.railWidth,
      backgroundColor: railShown() ? theme.token('border') : 'transparent',
      pointerEvents: 'none',
    },
    line: {
      flexDirection: 'row',
      alignItems: 'flex-start',
      gap: G.badgeOverhang + G.tailReach,
      paddingLeft: AVATAR_INSET,
    },
  }),
);

export interface TimelineRowProps {
  row: FeedRow;
  actions: RowActions;
  isLast: boolean;
}

/** One post on the rail. The bubble of a thought moves up and down around its author, who stays in place. */
export const TimelineRowView = memo(function TimelineRowView({ row, actions, isLast }: TimelineRowProps) {
  // memo skips renders while row, actions and isLast keep their identity, so other changes reach
  // this row only through its hooks. Callers should pass a stable actions object, or each parent
  // render redraws the row.
  useDesignRevision();
  const styles = look(useZuiTheme());
  // Used until the thought's content has been laid out and reports its real meeting point.
  const [meet, setMeet] = useState(FIRST_LINE_CENTRE);
  const isThought = row.shape === 'thought';
  // Decides the caption in the bubble under photos and moments. A thought shows body, tags and
  // feeling inside its own bubble.
  const hasCaption = row.body !== '' || row.tagged.length > 0 || !!row.feeling;

  let card: React.ReactNode;
  if (row.shape === 'sleep') {
    card = (
      <>
        <SleepCard row={row} actions={actions} />
        <SocialBubble row={row} actions={actions} caption={false} leading={CARD_START} />
      </>
    );
  } else if (row.shape === 'photo') {
    card = (
      <>
        <PhotoCard row={row} actions={actions} />
        <SocialBubble row={row} actions={actions} caption={hasCaption} leading={CARD_START} />
      </>
    );
  } else if (row.shape === 'moment') {
    // ActivityCard draws its own social bubble, so none is added here.
    card = <ActivityCard row={row} actions={actions} hasCaption={hasCaption} />;
  } else {
    // The avatar's top is meet less half a node, which puts its centre level with the pointer; an
    // event keeps it at 0. Only photo events get a social bubble here, as a thought already
    // contains its social part.
    card = (
      <>
        <Box style={styles.line}>
          <AuthorNode row={row} actions={actions} top={isThought ? meet - G.node / 2 : 0} />
          {isThought ? (
            <ThoughtCard row={row} actions={actions} meet={meet} onMeet={setMeet} />
          ) : (
            <SystemEvent row={row} actions={actions} />
          )}
        </Box>
        {PHOTO_EVENTS.has(row.kind) && (
          <SocialBubble row={row} actions={actions} caption={false} leading={CARD_START} />
        )}
      </>
    );
  }

  // The padding gives back what the avatar's top adds. With a node of 40, a meet of 30 moves the
  // avatar down 10 and takes 10 off the padding, so it stays at rowPad + AVATAR_INSET from the
  // row's top while the bubble shifts.
  return (
    <Box style={[styles.row, isThought && { paddingVertical: G.rowPad + AVATAR_INSET + G.node / 2 - meet }]}>
      {!isLast && <Box style={styles.divider} />}
      <Box style={styles.rail} />
      {card}
      {row.chainCount > 0 && <ShowThreadLink start={CARD_START} onPress={() => actions.openPost(row.id)} />}
    </Box>
  );
});
