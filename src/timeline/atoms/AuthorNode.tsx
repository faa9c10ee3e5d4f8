/*
 * Draws the tappable avatar that stands for a post's author, with an optional corner badge for the
 * kind of post. The unseen count read from the tray settles three things together: which ring is
 * drawn, whether a hint is given, and where a tap leads. Sizes and styles come from the shared
 * geometry through `measured`, so both components call `measures()` while rendering instead of
 * holding styles of their own.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { Glyph } from '@/design/icons/Glyph';
import { useDesignRevision } from '@/design/publication/store';
import { inReadersLanguage } from '@/design/readersLanguage';
import { Art } from '@/platform/pictures/art';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { BoofRing } from '@/poofs/BoofRing';
import { authorBoofGroup, unseenBoofCount, useBoofsTray } from '@/poofs/tray';
import type { FeedRow, RowActions } from '../feedRow';
import { G, measured } from '../geometry';
import { kindBadge, ringColor } from './kindBadge';

export { ringColor } from './kindBadge';

const appMark = require('../../../assets/brand/appMark.png');

const measures = measured(() => {
  return {
    avatar: { size: G.node, ringWidth: G.ringWidth, ringInset: G.ringWidth / 2 },
    styles: StyleSheet.create({
      node: { width: G.node, height: G.node, alignItems: 'center', justifyContent: 'center' },
      badge: {
        position: 'absolute',
        right: -G.badgeOverhang,
        bottom: -G.badgeOverhang,
        width: G.badge,
        height: G.badge,
        borderRadius: G.badge / 2,
        alignItems: 'center',
        justifyContent: 'center',
      },
    }),
  };
});

/**
 * Kept outside the component so that every render passes the same object.
 */
const pressed = { opacity: 0.76 };

function Badge({ row }: { row: FeedRow }) {
  const { styles } = measures();
  // Handled before the lookup because `kindBadge` has no entry for 'joined' and would leave the
  // avatar without a mark.
  if (row.kind === 'joined') {
    return (
      <Box style={styles.badge}>
        <Art source={appMark} width={G.badge} height={G.badge} />
      </Box>
    );
  }
  // A kind without an entry, such as 'text', gives undefined here and draws nothing.
  const badge = kindBadge(row);
  if (!badge) return null;
  return (
    <Box style={[styles.badge, { backgroundColor: badge.fill }]}>
      {badge.glyph === 'airplane' ? (
        <Icon name="airplane" size={9} color="#FFFFFF" />
      ) : (
        <Glyph name={badge.glyph} size={10} color="#FFFFFF" />
      )}
    </Box>
  );
}

export interface AuthorNodeProps {
  row: FeedRow;
  actions: RowActions;
  badge?: boolean;
  /** Moves the node down. */
  top?: number;
}

/** The author on the rail. With unseen Poofs the avatar wears their ring, and a tap opens them. */
export const AuthorNode = memo(function AuthorNode({ row, actions, badge = true, top = 0 }: AuthorNodeProps) {
  // `memo` skips renders while the props stay the same, so a change from elsewhere has to arrive
  // through a hook such as this one.
  useDesignRevision();
  const tray = useBoofsTray();
  const unseen = unseenBoofCount(row.authorId, tray);
  // With nothing unseen the group stays null, and a tap goes on to the profile.
  const group = unseen > 0 ? authorBoofGroup(row.authorId, tray) : null;
  // The id is preferred and the handle is the fallback. With neither of them and no group, the tap
  // is disabled.
  const target = row.authorId ?? row.authorHandle;
  const { styles, avatar } = measures();
  return (
    <Tap
      role="button"
      label={row.authorName}
      hint={unseen > 0 ? inReadersLanguage(['New Poof', 'بوف جديد']) : undefined}
      disabled={!group && !target}
      onPress={() => {
        // A group wins over the profile, but a screen whose actions lack `openBoofGroup` still
        // opens the profile when there is a target.
        if (group && actions.openBoofGroup) actions.openBoofGroup(group);
        else if (target) actions.openProfile(target);
      }}
      style={top === 0 ? styles.node : [styles.node, { marginTop: top }]}
      pressedStyle={pressed}
    >
      <ZuiAvatar
        name={row.authorName}
        imageUri={row.avatar}
        ring={unseen > 0 ? undefined : ringColor(row.ring)}
        metrics={avatar}
      />
      {unseen > 0 && <BoofRing unseenCount={unseen} totalCount={unseen} size={G.node} strokeWidth={2.2} />}
      {badge && <Badge row={row} />}
    </Tap>
  );
});
