/*
 * Shows a post's pictures with the author and the reactions placed over them. A spoiler starts
 * veiled; PostPhotos gets a reveal callback that sets local state, and the next render lifts the
 * veil and adds the reaction pill.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { PostPhotos } from '@/media/PostPhotos';
import { Box } from '@/platform/views/box';
import { AuthorNode } from '../atoms/AuthorNode';
import { ReactionPill } from '../atoms/ReactionPill';
import type { FeedRow, RowActions } from '../feedRow';
import { AVATAR_INSET, G, measured } from '../geometry';

/**
 * Both overlays are placed from the card's top. The pill adds half the height difference to the
 * avatar's inset, which puts their centres level.
 */
const look = measured(() =>
  StyleSheet.create({
    photos: { borderRadius: G.cardRadius, overflow: 'hidden' },
    author: { position: 'absolute', top: AVATAR_INSET, left: AVATAR_INSET },
    pill: {
      position: 'absolute',
      right: G.thoughtPillInset,
      top: AVATAR_INSET + (G.node - G.pillHeight) / 2,
    },
  }),
);

/** A post's pictures, with its author and its reactions laid over them. */
export function PhotoCard({ row, actions }: { row: FeedRow; actions: RowActions }) {
  const [revealed, setRevealed] = useState(false);
  const window = useWindowDimensions();
  const { photos, author, pill } = look();
  // Only an explicit true veils the pictures, so a row without the flag shows them at once.
  const veiled = row.isSpoiler === true && !revealed;
  // The width is an estimate from the window less the row's side paddings, the same G.gutter and
  // G.trailing that TimelineRowView applies.
  return (
    <Box>
      <Box style={photos}>
        <PostPhotos
          photos={row.photos}
          maxHeight={G.photoMaxHeight}
          estimatedWidth={window.width - G.gutter - G.trailing}
          fill={row.kind !== 'sticker'}
          veiled={veiled}
          reveal={() => setRevealed(true)}
          openPost={() => actions.openPost(row.id)}
          video={row.video}
        />
      </Box>
      <Box style={author}>
        <AuthorNode row={row} actions={actions} />
      </Box>
      {!veiled && <ReactionPill row={row} actions={actions} style={pill} />}
    </Box>
  );
}
