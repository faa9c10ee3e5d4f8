/*
 * Draws one post in full, choosing between two arrangements. A row that is neither photo nor
 * activity goes whole to `Thought`, which gets the small metadata line as a ready element. The
 * rest is built here from an optional header, a ruled block with photos, a voice button or the
 * header, then the strip and a caption. The spoiler state lives in this component and reaches
 * `PostPhotos` or `Thought` as `veiled` and `reveal`. The tests in `layouts` decide each branch,
 * so a change there moves posts between arrangements.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { usePlayback } from '@/core/audio/playback';
import { useAppearance } from '@/design/appearance';
import { Action } from '@/design/controls/Action';
import { translated, useDesignRevision, useMeasures } from '@/design/publication/store';
import { useZuiTheme } from '@/design/theme';
import { PostPhotos } from '@/media/PostPhotos';
import { AuthorLine } from '@/timeline/atoms/AuthorText';
import { FeelingLine, TaggedLine } from '@/timeline/atoms/CaptionLines';
import type { FeedRow, RowActions } from '@/timeline/feedRow';
import type { Post } from '@/timeline/post';
import { PersonAvatar } from '../PersonAvatar';
import { ActivityHeader } from './ActivityHeader';
import {
  authorOpener,
  hasAuthorCaption,
  isActivityPost,
  isPhotoPost,
  isThoughtPost,
  metadataText,
} from './layouts';
import { PostMetadata } from './PostMetadata';
import { Thought } from './Thought';

export interface FocusedPostProps {
  post: Post;
  row: FeedRow;
  /** Ages are measured from this time. */
  fetchedAt: number;
  actions: RowActions;
  /**
   * Handed to `PostPhotos` as its page callback, so thoughts and posts without photos don't call
   * it.
   */
  onPhotoChange(index: number): void;
  onPack(packId: string): void;
  /** Those who saw it, and the way to react. */
  strip?: ReactNode;
  /**
   * Its presence alone makes the caption block appear, even under an event whose author wrote
   * nothing.
   */
  voteControl?: ReactNode;
}

/**
 * Upper bound in layout units; the window's share of 0.7 takes over when it is smaller.
 */
const TALLEST_PHOTO = 1080;

/**
 * Returns a lookup function bound to one group of measures, but is itself a hook and must be
 * called unconditionally.
 */
const useMeasure = () => useMeasures('post-detail', 'postDetailAuthorCaption');

/** What stands under a photo or an activity: its author's words, or only the small line. */
function Caption({
  row,
  actions,
  children,
}: Pick<FocusedPostProps, 'row' | 'actions'> & { children: ReactNode }) {
  const measure = useMeasure();
  const { token } = useZuiTheme();
  const openAuthor = authorOpener(row, actions.openProfile);
  const frame = {
    gap: measure('spacing'),
    paddingHorizontal: measure('paddingHorizontal'),
    paddingVertical: measure('paddingVertical'),
    borderBottomWidth: measure('frameHeight'),
    borderColor: token('border'),
  };
  // Without author's words, tags or a feeling, the children stand alone in the same frame, with no
  // avatar or name. The body may still be blank below, since a tag or a feeling is enough to pass
  // this test.
  if (!hasAuthorCaption(row)) return <View style={frame}>{children}</View>;
  return (
    <View style={[styles.caption, frame]}>
      <PersonAvatar name={row.authorName} picture={row.avatar} size={32} onOpen={openAuthor} />
      <View style={{ flex: 1, gap: measure('spacing2') }}>
        <AuthorLine
          name={row.authorName}
          text={row.body.trim() ? row.body : ''}
          ink={token('fg')}
          textInk={token('fg')}
          onOpen={openAuthor}
        />
        <TaggedLine row={row} actions={actions} tone="quiet" />
        <FeelingLine feeling={row.feeling} tone="quiet" />
        {children}
      </View>
    </View>
  );
}

/**
 * Both the label and the toggle go through the playback hook under the post's id, so the button
 * holds no playing state of its own.
 */
function VoiceButton({ id, voice }: { id: string; voice: string }) {
  const player = usePlayback(id);
  const playing = player.playing;
  return (
    <View style={styles.voice}>
      <Action
        quiet
        label={playing ? 'Pause voice note' : 'Play voice note'}
        onPress={() => player.toggle(id, voice)}
      />
    </View>
  );
}

/** The post that its screen is about, as a photo, an activity or a thought. Give it the post's id as its key. */
export function FocusedPost(props: FocusedPostProps) {
  const { post, row, fetchedAt, actions, strip, voteControl } = props;
  useDesignRevision();
  const { token } = useZuiTheme();
  const { locale } = useAppearance();
  const window = useWindowDimensions();
  // Stays true for as long as the component is mounted. Reusing the instance for another post
  // would carry the reveal over, which is what the key prevents.
  const [revealed, setRevealed] = useState(false);
  const veil = { veiled: row.isSpoiler === true && !revealed, reveal: () => setRevealed(true) };

  const words = {
    hidden: translated('Hidden', locale),
    from: translated('from ', locale),
    edited: translated('edited', locale),
  };
  // Age is counted to `fetchedAt` and not to the current clock, so rendering again doesn't change
  // it. The edit mark comes from `post`, the rest from `row`.
  const text = metadataText(row, { now: fetchedAt, edited: Boolean(post.editedAt), words });
  const metadata = <PostMetadata text={text} voteControl={voteControl} />;

  // `isThoughtPost` is narrower than this test: a text post with a target type outside the media
  // list lands here without being a thought, and its strip goes below instead of above.
  if (!isPhotoPost(row) && !isActivityPost(row)) {
    const stripAbove = isThoughtPost(row);
    return (
      <>
        {stripAbove && strip}
        <Thought
          post={post}
          row={row}
          actions={actions}
          {...veil}
          onPack={props.onPack}
          metadata={metadata}
        />
        {!stripAbove && strip}
      </>
    );
  }

  const header = <ActivityHeader row={row} openProfile={actions.openProfile} />;
  // False when there are no photos to show, which lets the block below fall through to voice or
  // header. A window 800 high caps a photo at 560; the cap of 1080 takes over above about 1543. A
  // video gets no cap here.
  const photos = isPhotoPost(row) && (
    <PostPhotos
      photos={row.photos}
      maxHeight={row.video ? Number.POSITIVE_INFINITY : Math.min(TALLEST_PHOTO, window.height * 0.7)}
      estimatedWidth={window.width}
      {...veil}
      onPage={props.onPhotoChange}
      video={row.video}
    />
  );
  // With photos, the header appears above them only for a check-in, a game or a track. Without
  // photos it fills the ruled block itself, unless a voice note takes that place. When there is
  // neither a caption nor a vote control, the metadata line is left out too.
  return (
    <>
      {photos && (row.isCheckin || row.targetType === 'game' || row.targetType === 'track') && header}
      <View style={[styles.ruled, { borderColor: token('border') }]}>
        {photos || (row.voice ? <VoiceButton id={row.id} voice={row.voice} /> : header)}
      </View>
      {strip}
      {(hasAuthorCaption(row) || !!voteControl) && (
        <Caption row={row} actions={actions}>
          {metadata}
        </Caption>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  ruled: { borderTopWidth: 1, borderBottomWidth: 1 },
  caption: { flexDirection: 'row' },
  voice: { padding: 12 },
});
